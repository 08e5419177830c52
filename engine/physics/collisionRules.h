#pragma once

#include "engine/physics/bullet.h"

namespace tess {

class Collider;
class RigidBody;

enum Owner { ownedBySolid, ownedByBody };    // a collision object's user index: what its user pointer is

// The collider in a contact. The form of a body names its parts by number.
Collider* colliderOf(const btCollisionObject& object, int part);

// True if the layers and weights of both let the collider stop or carry the body. A body that weighs much more than a person
// drives on when somebody stands in its way, and his own next move gets him out of there.
bool isObstacle(const Collider& collider, const RigidBody& body);

// Hooks for the library. Only those collide that the layers and the bodies allow.
void collideIfAllowed(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info);
// A body that slides over a mesh touches the edges of the triangles ahead, whose contacts would trip it although the ground
// is flat. So each triangle pushes straight away from its face, and what it meets from the side is left to its neighbours.
bool pushStraight(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int, const btCollisionObjectWrapper* b,
                  int, int);

}
