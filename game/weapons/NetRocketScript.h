#pragma once

#include "engine/net/NetworkView.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"
#include "game/weapons/flights.h"

namespace tess {

// A missile that follows the shooter's view. The shooter's client steers it and finds its victims; all others have copies.
class NetRocketScript : public Component {
    COMPONENT(NetRocketScript, Component)

public:
    float flySpeed = 20;    // metres a second
    float explosionRadius = 10;
    Asset<Template> explosion;
    Ref<Object> rocketView;

    void SetDamageParam(const Asset<DamageMessage>& hit) { dm = hit; }
    void Explode();
    void DestroyDelay();

protected:
    void created() override;
    void update() override;
    void collisionEntered(Collider& other) override;

private:
    void steer();
    void _Explode(Vector3 position, const CallInfo& info);
    NetworkView& view() const { return *get<NetworkView>(); }

    Asset<DamageMessage> dm = make<DamageMessage>();
    bool isDead = false;
    FollowedFlight flight_;
};

// A shot that becomes a networked missile. Copies of the shot on other clients make none.
class RocketPTURS : public Component {
    COMPONENT(RocketPTURS, Component)

public:
    std::string netRocketName;
    void SetDamageParam(const Asset<DamageMessage>& hit) { dm = hit; }

protected:
    void start() override;

private:
    Asset<DamageMessage> dm = make<DamageMessage>();
};

}
