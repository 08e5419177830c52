#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"

namespace tess {

// The shape of a blast. All kinds of explosives differ in these values alone.
struct Blast {
    float radius = 4;          // metres
    float fullUntil = 0.8f;    // share of the radius within which victims take the full damage
    bool isStoppedByWalls = true;
    float push = 0.01f;    // impulse for each point of damage
    float pushWithoutDamage = 0;
    float blow = 0;    // a push that falls towards the rim; replaces the pushes above
};

// Share of the damage at this distance from the middle.
float blastShare(float distance, float radius, float fullUntil);

// Pushes near bodies, and sends "ApplyDamage" once to each victim, for the collider that gets the most. A hit without
// damage belongs to a copy of the shot and only pushes.
void explode(Vector3 middle, const Blast& blast, const DamageMessage& hit);

// Makes a blast with its picture, for projectiles that burst.
struct Explosion {
    static void Create(Vector3 position, float radius, const Asset<DamageMessage>& hit, const Asset<Template>& picture);
};

// Leaves the smoke behind a projectile in the air for a while after the projectile's end.
void leaveSmoke(Object& projectile);

}
