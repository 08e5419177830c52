#pragma once

#include "engine/net/CallInfo.h"
#include "game/ai/botRules.h"
#include "game/weapons/Mind.h"

namespace tess {

class BotConfig;
class ControllerMoveScript;
class Pawn;
class PlayerScript;
class WeaponParamsObj;

// Plays an avatar for which nobody sits at a client. It exists where the bot was made; what it decides stands in botRules.h.
class BotScript : public Mind {
    COMPONENT(BotScript, Mind)

public:
    void think(Controls& controls) override;
    void KickBot();
    void RestartSkill();    // it may use its card again soon

protected:
    void created() override;

private:
    static const BotConfig& tuning();
    void findTarget();
    void lookAround();
    bool canSee(const Pawn& pawn) const;
    float distanceToTarget() const;

    void chooseWeapon();
    const WeaponParamsObj* weapon() const;
    bool isMelee() const;
    bool hasRoundsFor(int weapon) const;
    void useSkills();

    void move();
    void planFight();
    bool isHunted() const;    // by zombies, as one of the people
    bool needsGun() const;
    void armItself();
    void lookForThings();
    std::vector<Vector3> hunters() const;
    void steer(Controls& controls) const;
    bool runsAway() const;
    bool canRun(Vector3 way) const;
    void OpenDoor();

    Vector2 lookAt(Vector3 point) const;    // yaw and pitch
    Vector2 lookWhileWalking();
    void look(Controls& controls);
    bool isAtHandsReach() const;
    Vector3 whereToHit() const;
    void pullTrigger(Controls& controls);

    void _ApplyDamage(int16_t damage, int killer, int16_t weaponType, int16_t from, int16_t at, int16_t height,
                      const CallInfo& info);
    void _kickBot(const CallInfo& info);

    Ref<PlayerScript> avatar_;
    Ref<ControllerMoveScript> feet_;

    Ref<Pawn> target_;
    bool sees_ = false;
    float remembersUntil_ = 0;    // where it was
    float _nextTarget = 0, nextLook_ = 0, nextMoveTime = 0, nextShootTime = 0, nextRayTime = 0, NextActiveSkill = 0;
    float timeToAvoid = 0, nextPlan_ = 0;    // in a fight
    bool roams_ = false;
    float nextTrip_ = 0;
    bots::Move move_ = bots::Move::stand;
    float fleesUntil_ = 0, gunDue_ = 0, nextSearch_ = 0;
    std::optional<Vector3> gun_, exit_;    // that it knows of
    float exitDue_ = 0;                    // when it has found out about an open hatch

    bots::Aim aim_;
    float burstUntil_ = 0;
    float staysUntil_ = 0;    // after a blow
    Vector3 alarm_{0};    // where a hit has come from
    float alarmUntil_ = 0;
    float glance_ = 0, glanceUntil_ = 0, nextGlance_ = 0;    // aside, in degrees
};

}
