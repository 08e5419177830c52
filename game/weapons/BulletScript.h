#pragma once

#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"

#include <array>

namespace tess {

class Collider;

// A shot that arrives at once. Its first frame settles the way, the hit, the damage and the picture. All clients have a copy
// of each shot, but only the copy of the shooter's client carries damage.
class BulletScript : public Component {
    COMPONENT(BulletScript, Component)

public:
    Ref<Object> bulletTrace;           // streak along the way of the shot
    bool traceFollowWeapon = false;    // the streak moves with the projectile
    Asset<Template> sound;
    float distance = 1000;    // range in metres, for shots without an aimed point

    // Set by the weapon
    Ref<Pawn> shooter;    // can't hit itself
    Vector3 shotPoint{0};
    float accuarcy = 0;    // spread in degrees
    float fatalDistance = 1000;
    void SetDamageParam(const Asset<DamageMessage>& hit);

    static Vector3 scattered(Vector3 direction, float degrees);

protected:
    void created() override;
    void start() override;

    bool Raycast(Vector3 from, Vector3 direction, RayHit& nearest, float length, LayerMask layers) const;
    LayerMask targets() const;
    void fly(Vector3 direction, int damage);
    std::optional<RayHit> shootFar(const Asset<Template>& sparkles);    // hits avatars as a whole instead of their bones
    void BulletTrace(Vector3 end);
    virtual void DoDamage(Collider& target, Vector3 point, Vector3 normal, float distance, int damage);
    static void push(Vector3 point, Vector3 impulse);
    virtual void ForceBackRigidbodies();    // runs a moment after the hit

    Asset<DamageMessage> dm;
    Vector3 hitPos{0}, hitDir{0};
    bool hasHit_ = false;
};

}
