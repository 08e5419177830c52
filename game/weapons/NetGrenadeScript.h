#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "game/rules/DamageMessage.h"
#include "game/weapons/flights.h"

namespace tess {

class MagicGrenade;
class NetworkPlayer;
class NetworkView;

// A grenade in flight. The thrower's client lets it burst and finds the victims; all others have a copy.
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
    void DestroyGO();    // hides this copy and asks the thrower's client to remove the grenade

protected:
    void created() override;
    void update() override { flight_.follow(*this); }
    void collisionEntered(Collider& other) override;
    virtual void burst(Vector3 middle);                       // runs on the thrower's client
    virtual bool failsWithThrower() const { return true; }    // a dead thrower's grenade is a dud
    virtual bool doesDamage() const;
    Ref<MagicGrenade> item() const;

private:
    Ref<NetworkView> view() const;
    void _Throw(Vector3 impulse, const CallInfo& call);
    bool mayVanish() const;
    void _destroyGO(const CallInfo& call);
    void _Explode(Vector3 position, int16_t delay, int killer, int16_t team, const CallInfo& call);
    static Routine showLater(Asset<Template> gas, Vector3 place, Asset<DamageMessage> source, Ref<ArmedPawn> jumper);

    Asset<DamageMessage> dm = make<DamageMessage>();
    bool detonated = false;
    FollowedFlight flight_;
};

// A flash grenade blinds all players who see its flash.
class NetFlashScript : public NetGrenadeScript {
    COMPONENT(NetFlashScript, NetGrenadeScript)

public:
    // True if a flash grenade of this member has burst at that place, close enough to blind these eyes.
    static bool hasBlinded(Vector3 eyes, Vector3 flash, const Ref<NetworkPlayer>& member);

protected:
    void burst(Vector3 middle) override;
    bool failsWithThrower() const override { return false; }
    bool doesDamage() const override { return false; }
};

}
