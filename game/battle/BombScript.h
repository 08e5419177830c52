#pragma once

#include "engine/scene/Template.h"
#include "game/weapons/WeaponWorld.h"

#include <map>

namespace tess {

class AudioSource;
class PlayerScript;

// The bomb while nobody carries it. An unplanted bomb lies on the ground until an attacker takes it. A planted bomb ticks
// for a minute, and defenders can disarm it.
class BombScript : public WeaponWorld {
    COMPONENT(BombScript, WeaponWorld)

public:
    static constexpr float countdown = 60;    // seconds from planting to the explosion

    float explosionRadius = 4, damage = 60;    // damage in the middle of the explosion
    float reloadTime = 10;                     // seconds that disarming takes
    Asset<Template> explosion;
    Ref<Object> activatedGO;    // shown while the bomb is planted
    Ref<Object> dropTrigger;    // zone for picking up an unplanted bomb
    Ref<Object> lamp;
    Ref<AudioSource> beep;

    bool activated = true;    // planted
    bool armed = true;        // planted, not disarmed and not exploded
    float fuseLeft() const { return timeToExplosion - gameTime(); }

    bool canPickup(const ArmedPawn& avatar) const override;
    void Pickup(ArmedPawn& avatar) override;

    bool CanActivate(const PlayerScript& avatar) const;
    void ActivateByPlayer();    // call in each frame while the key is held
    void DrawActivity() const;
    void Remove();

protected:
    void created() override;
    void start() override;
    void update() override;
    void destroyed() override;
    void takenBy(const CallInfo& info) override;
    bool isFor(const ArmedPawn& avatar) const override;

private:
    bool canBePlanted() const;
    bool canBeDropped() const;
    bool isInReachOf(const PlayerScript& avatar) const;
    void BecomeStatic();
    bool isSeenBy(const PlayerScript& avatar) const;
    void watchDefenders();
    void disarm();
    void tick();
    void SetPlayerId(int avatar) { playerId = avatar; }
    void hurtOwn() const;
    void end();
    void tellLoss() const;
    void _DoExplosion(const CallInfo& info);
    void _BombDisarm(const CallInfo& info);
    void _Remove(const CallInfo& info);

    Ref<PlayerScript> planter_;
    bool wasCarried_ = false;    // by the planter, as far as this client knows
    bool wasPlanterDead_ = false;
    int playerId = 0;    // the avatar that the explosion's victims are credited to; 0: nobody
    float timeToExplosion = 0, beepedAt_ = -10;
    float seenSince_ = 0;
    std::map<int, float> besideSince_;    // game time, by the id of the defender who is beside the planted bomb
    bool startExp = false;
    bool isDisputed_ = false;    // this client has refused somebody's word that he has disarmed the bomb
    bool _init = false;          // this client's avatar is disarming the bomb
    float rechargingWeaponStart = 0, rechargingWeaponTick = 0;
};

}
