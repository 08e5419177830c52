#pragma once

#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"

#include <array>

namespace tess {

class Collider;

// A shot that arrives at once. It settles everything in its first frame: where it goes, what it hits, what that costs, and
// what is seen of it. Everybody has a copy of each shot, but only the shooter's carries damage.
class BulletScript : public Component {
    COMPONENT(BulletScript, Component)

public:
    Ref<Object> bulletTrace;           // shows its way
    bool traceFollowWeapon = false;    // it becomes a part of the projectile
    Asset<Template> sound;
    float distance = 1000;    // metres that it reaches, where that isn't up to the point that was aimed at

    // Set by the weapon.
    Ref<Pawn> shooter;    // never hit by it
    Vector3 shotPoint{0};
    float accuarcy = 0;    // degrees that it may go astray
    float fatalDistance = 1000;
    void SetDamageParam(const Asset<DamageMessage>& hit);

    static Vector3 scattered(Vector3 direction, float degrees);

protected:
    void created() override;
    void start() override;

    bool Raycast(Vector3 from, Vector3 direction, RayHit& nearest, float length, LayerMask layers) const;
    LayerMask targets() const;
    void fly(Vector3 direction, int damage);
    std::optional<RayHit> shootFar(const Asset<Template>& sparkles);    // at whole avatars, with all that is seen and heard
    void BulletTrace(Vector3 end);
    virtual void DoDamage(Collider& target, Vector3 point, Vector3 normal, float distance, int damage);
    static void push(Vector3 point, Vector3 impulse);
    virtual void ForceBackRigidbodies();    // a moment after the hit

    Asset<DamageMessage> dm;
    Vector3 hitPos{0}, hitDir{0};
    bool hasHit_ = false;
};

}
