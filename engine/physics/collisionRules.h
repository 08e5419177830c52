#pragma once

#include "engine/physics/bullet.h"

namespace tess {

class Collider;

enum Owner { ownedBySolid, ownedByBody };    // a collision object's user index: what its user pointer is

// The collider in a contact. The form of a body names its parts by number.
Collider* colliderOf(const btCollisionObject& object, int part);

// Hooks for the library. Only those collide that the layers and the bodies allow.
void collideIfAllowed(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info);
// A body that slides over a mesh touches the edges of the triangles ahead, whose contacts would trip it although the ground
// is flat. So each triangle pushes straight away from its face, and what it meets from the side is left to its neighbours.
bool pushStraight(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int, const btCollisionObjectWrapper* b,
                  int, int);

}
