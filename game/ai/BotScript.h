#pragma once

#include "engine/net/CallInfo.h"
#include "game/player/Mind.h"

namespace tess {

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

protected:
    void created() override;

private:
    void findTarget();
    void lookAround();
    bool canSee(const Pawn& pawn) const;
    void move();
    void aim(Controls& controls);
    void steer(Controls& controls) const;
    void pullTrigger(Controls& controls);
    void OpenDoor();

    void _ApplyDamage(int16_t damage, int killer, int16_t weaponType, int16_t from, int16_t at, int16_t height,
                      const CallInfo& info);
    void _kickBot(const CallInfo& info);

    const WeaponParamsObj* weapon() const;
    bool isMelee() const;

    Ref<PlayerScript> avatar_;
    Ref<ControllerMoveScript> feet_;
    Ref<Pawn> target_;
    float nextTarget_ = 0, nextLook_ = 0, nextMove_ = 0, nextShoot_ = 0, nextRay_ = 0;
    float avoidsUntil_ = 0, burstUntil_ = 0;
    bool sees_ = false;
    Vector3 error_{0};    // metres beside the target
    float errorUntil_ = 0;
};

}
