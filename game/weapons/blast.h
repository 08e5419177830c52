#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"

namespace tess {

// How an explosive spreads what it deals. All kinds of explosives differ in these values alone.
struct Blast {
    float radius = 4;          // metres
    float fullUntil = 0.8f;    // share of the radius up to which everything gets all of the damage
    bool isStoppedByWalls = true;
    float push = 0.01f;    // impulse for each point of damage
    float pushWithoutDamage = 0;
    float blow = 0;    // a force that falls towards the rim, in place of the pushes above
};

// What is left of the damage at this distance from the middle.
float blastShare(float distance, float radius, float fullUntil);

// Pushes what lies around, and sends "ApplyDamage" to each victim once, for its collider that gets the most. A hit without
// damage only pushes: it belongs to a copy of the shot.
void explode(Vector3 middle, const Blast& blast, const DamageMessage& hit);

// A blast with its picture, for those who burst themselves.
struct Explosion {
    static void Create(Vector3 position, float radius, const Asset<DamageMessage>& hit, const Asset<Template>& picture);
};

// The smoke behind a projectile hangs in the air for a while after its end.
void leaveSmoke(Object& projectile);

}
