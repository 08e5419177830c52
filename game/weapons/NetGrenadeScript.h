#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"

namespace tess {

class NetworkView;

// A grenade on its way. The client that threw it lets it burst and finds whom it hurts; the others see a copy.
class NetGrenadeScript : public Component {
    COMPONENT(NetGrenadeScript, Component)

public:
    int detonateTime = 3;    // seconds
    bool isCollisionActivate = false;
    Asset<Template> explosion;
    float explosionRadius = 10;    // metres

    void SetDamageParam(const Asset<DamageMessage>& hit) { dm = hit; }
    void Throw(Vector3 impulse);
    void Detonate();

protected:
    void created() override;
    void collisionEntered(Collider& other) override;

private:
    Ref<NetworkView> view() const;
    void hurtAround();
    void _Throw(Vector3 impulse, const CallInfo& call);
    void _Explode(Vector3 position, int16_t delay, int killer, int16_t team, const CallInfo& call);

    Asset<DamageMessage> dm = make<DamageMessage>();
    bool detonated = false;
};

// What is left of the damage so far from the middle: all of it almost up to the rim.
float blastShare(float distance, float radius);

}
