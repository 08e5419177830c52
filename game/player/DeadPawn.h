#pragma once

#include "game/rules/Pawn.h"

#include <optional>

namespace tess {

class Renderer;
class RigidBody;

// A corpse. It bleeds, and a strong hit bursts it.
class DeadPawn : public Pawn {
    COMPONENT(DeadPawn, Pawn)

public:
    bool isOnGround() const override { return true; }
    void ApplyDamage(const Asset<DamageMessage>& hit);

protected:
    void start() override { dead = true; }

private:
    bool _gibs = false;
};

// Makes a corpse in the pose of the dead avatar's bones. The corpse stands until topple() throws it away from the killer.
Object& corpseOf(const Asset<Template>& body, const Pawn& dead, const Ref<Object>& bones);
void loseHead(Object& corpse);
void topple(Object& corpse, std::optional<Vector3> killer);

// Lets a corpse float up and fade after a while.
class DieEffectScipt : public Component {
    COMPONENT(DieEffectScipt, Component)

public:
    float startEffect = 15, effectLength = 20;    // seconds

protected:
    void start() override;
    void update() override;

private:
    float startEffectTime = 0;
    bool effectStarted = false;
    std::vector<Ref<Renderer>> renderers;
    std::vector<Ref<RigidBody>> bones;
};

// Hurts the avatars that stand in the trigger on its object.
class DamageIfCollision : public Component {
    COMPONENT(DamageIfCollision, Component)

public:
    float damagePerSec = 50, damageDeltaTime = 0.25f;

protected:
    void triggerStayed(Collider& other) override;

private:
    float lastDamageTime = 0;
};

}
