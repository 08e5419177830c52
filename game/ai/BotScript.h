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

// Controls the avatar of a bot. This component exists only on the client that made the bot. Its decisions are in botRules.h.
class BotScript : public Mind {
    COMPONENT(BotScript, Mind)

public:
    void think(Controls& controls) override;
    void KickBot();
    void RestartSkill();    // the bot may soon use its card again

protected:
    void created() override;

private:
    static const BotConfig& tuning();
    void findTarget();
    Ref<Pawn> tooFast();
    std::optional<size_t> choosePreyBesides(const Ref<Pawn>& spared, std::span<const Ref<Pawn>> pawns,
                                            std::vector<bots::Other> others) const;
    void lookAround();
    bool canSee(const Pawn& pawn) const;
    float distanceToTarget() const;
    Ref<Pawn> attackerOf(int killerId, int16_t weaponType) const;

    void chooseWeapon();
    const WeaponParamsObj* weapon() const;
    bool isMelee() const;
    bool hasRoundsFor(int weapon) const;
    void useSkills();

    void move();
    void planFight();
    bool isHunted() const;    // true for a human bot when there are zombies
    bool needsGun() const;
    void armItself();
    void lookForThings();
    std::vector<Vector3> hunters() const;
    bool isGuarded(Vector3 hatch) const;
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
    float huntsSince_ = 0;    // time at which the bot chose its target, or at which the target was last hurt
    int preysHealth_ = 0;
    Ref<Pawn> tooFast_;
    float tooFastUntil_ = 0;
    bool sees_ = false;
    float remembersUntil_ = 0;    // time until which the bot remembers the target's place
    float _nextTarget = 0, nextLook_ = 0, nextMoveTime = 0, nextShootTime = 0, nextRayTime = 0, NextActiveSkill = 0;
    float timeToAvoid = 0, nextPlan_ = 0;    // times in a fight
    bool roams_ = false;
    float nextTrip_ = 0;
    bots::Move move_ = bots::Move::stand;
    float fleesUntil_ = 0, gunDue_ = 0, nextSearch_ = 0;
    std::optional<Vector3> gun_, exit_;    // places that the bot knows
    float exitDue_ = 0;                    // time at which the bot notices an open hatch

    bots::Aim aim_;
    float burstUntil_ = 0;
    float staysUntil_ = 0;    // time until which it stands after a blow
    Vector3 alarm_{0};        // the place from which a hit has come
    float alarmUntil_ = 0;
    float glance_ = 0, glanceUntil_ = 0, nextGlance_ = 0;    // looking to the side: degrees and times
};

}
