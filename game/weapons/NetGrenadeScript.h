#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"
#include "game/referee/Hazard.h"

namespace tess {

class NetworkPlayer;
class NetworkView;

// A grenade in flight. The thrower's client lets it burst and finds the victims; all others have a copy.
class NetGrenadeScript : public Component, public Hazard {
    COMPONENT(NetGrenadeScript, Component)

public:
    int detonateTime = 3;    // seconds
    bool isCollisionActivate = false;
    Asset<Template> explosion;
    float explosionRadius = 10;    // metres
    Harm harm() const override;
    bool isThrown() const { return isThrown_; }    // the grenade began near an avatar of its owner

    void SetDamageParam(const Asset<DamageMessage>& hit) { dm = hit; }
    void Throw(Vector3 impulse);
    void Detonate();

protected:
    void created() override;
    void collisionEntered(Collider& other) override;
    virtual void burst(Vector3 middle);                       // runs on the thrower's client
    virtual bool failsWithThrower() const { return true; }    // a dead thrower's grenade is a dud

private:
    Ref<NetworkView> view() const;
    void _Throw(Vector3 impulse, const CallInfo& call);
    void _Explode(Vector3 position, int16_t delay, int killer, int16_t team, const CallInfo& call);

    Asset<DamageMessage> dm = make<DamageMessage>();
    bool detonated = false;
    bool isThrown_ = false;
    double bornAt_ = 0;    // steady time
};

// A flash grenade blinds all players who see its flash.
class NetFlashScript : public NetGrenadeScript {
    COMPONENT(NetFlashScript, NetGrenadeScript)

public:
    // Whether this member runs a flash grenade near that place, close enough to blind these eyes.
    static bool isNear(Vector3 eyes, Vector3 flash, const Ref<NetworkPlayer>& member);

protected:
    void burst(Vector3 middle) override;
    bool failsWithThrower() const override { return false; }
};

}
