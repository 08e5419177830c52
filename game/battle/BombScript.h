#pragma once

#include "engine/scene/Template.h"
#include "game/weapons/WeaponWorld.h"

namespace tess {

class AudioSource;
class PlayerScript;

// The bomb outside of its carrier's hands. Either it lies about until an attacker takes it, or it is planted: then it ticks for
// a minute, and defenders may disarm it.
class BombScript : public WeaponWorld {
    COMPONENT(BombScript, WeaponWorld)

public:
    static constexpr float countdown = 60;    // seconds from planting to the explosion

    float explosionRadius = 4, damage = 60;    // in the middle
    float reloadTime = 10;                     // seconds of disarming
    Asset<Template> explosion;
    Ref<Object> activatedGO;    // there while it is planted,
    Ref<Object> dropTrigger;    // and while it isn't: the zone in which it is taken
    Ref<Object> lamp;
    Ref<AudioSource> beep;

    bool activated = true;    // planted
    bool armed = true;        // and neither disarmed nor gone off
    float secondsLeft() const { return timeToExplosion - gameTime(); }

    bool canPickup(const ArmedPawn& avatar) const override;
    void Pickup(ArmedPawn& avatar) override;

    bool CanActivate(const PlayerScript& avatar) const;
    void ActivateByPlayer();    // in each frame in which the key is held
    void DrawActivity() const;
    void Remove();

protected:
    void created() override;
    void start() override;
    void update() override;

private:
    void BecomeStatic();
    bool isSeenBy(const PlayerScript& avatar) const;
    void disarm();
    void tick();
    void hurtOwn() const;
    void end();
    void _DoExplosion(const CallInfo& info);
    void _BombDisarm(const CallInfo& info);
    void _Remove(const CallInfo& info);

    float timeToExplosion = 0, beepedAt_ = -10;
    float seenSince_ = 0;
    bool startExp = false;
    bool _init = false;    // it is being disarmed here
    float rechargingWeaponStart = 0, rechargingWeaponTick = 0;
};

}
