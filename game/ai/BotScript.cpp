#include "game/ai/BotScript.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Object.h"
#include "game/ai/ControllerMoveScript.h"
#include "game/ai/botRules.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"

namespace tess {

namespace {

constexpr float eyes = 1.6f, chest = 1.2f;

}

void BotScript::describe(Describe<BotScript>& bot) {
    bot.method("KickBot", &BotScript::KickBot)
        .remote("_ApplyDamage", &BotScript::_ApplyDamage, From::anyone)
        .remote("_kickBot", &BotScript::_kickBot, From::master);
}

void BotScript::created() {
    avatar_ = get<PlayerScript>();
    feet_ = object().add<ControllerMoveScript>();
    nextMove_ = gameTime() + randomFloat(0.3f, 3);
    nextShoot_ = gameTime() + randomFloat(1, 3);
}

const WeaponParamsObj* BotScript::weapon() const { return avatar_->currentWeaponParams(); }
bool BotScript::isMelee() const { return !weapon() || weapon()->weaponGroup == WeaponGroup::melee; }

void BotScript::think(Controls& controls) {
    const bool plays = !Tess::BCS || Tess::BCS->gameProcess == Battle::GameProcess::game;
    if (avatar_->dead || !plays || nextMove_ > gameTime() || avatar_->ShowFreeze()) return feet_->Stop();
    if (!weapon()) avatar_->ChoseFirstAvailWeapon();
    findTarget();
    lookAround();
    move();
    OpenDoor();
    aim(controls);
    steer(controls);
    pullTrigger(controls);
}

// Whom it hunts

void BotScript::findTarget() {
    if (target_ && !target_->dead && nextTarget_ > gameTime()) return;
    nextTarget_ = gameTime() + randomFloat(1, 3);
    if (!Tess::BCS) return;
    std::vector<bots::Other> others;
    std::vector<Ref<PlayerScript>> avatars;
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (!row.ps || row.ps == avatar_) continue;
        avatars.push_back(row.ps);
        others.push_back({row.ps->transform().position(), rules().areMates(avatar_->team, row.ps->team),
                          row.ps->presence() != Presence::living, row.ps->isHide, row.ps->showPanic, row.ps->isOwn()});
    }
    auto chosen = bots::choosePrey(transform().position(), others);
    const Ref<Pawn> before = target_;
    target_ = chosen ? avatars[*chosen] : nullptr;
    if (target_ != before) sees_ = false;
}

bool BotScript::canSee(const Pawn& pawn) const {
    const Vector3 from = transform().position() + up * eyes, to = pawn.transform().position() + up * chest;
    return !physics::raycast(from, to - from, glm::distance(from, to), GameLayerMask::solid);
}

// Whom it has just seen it needs a moment to fire at.
void BotScript::lookAround() {
    if (nextLook_ > gameTime()) return;
    nextLook_ = gameTime() + randomFloat(0.1f, 0.2f);
    const bool saw = std::exchange(sees_, target_ && canSee(*target_));
    if (sees_ && !saw) nextShoot_ = std::max(nextShoot_, gameTime() + randomFloat(0.25f, 0.6f));
}

void BotScript::_ApplyDamage(int16_t, int killerId, int16_t, int16_t, int16_t, int16_t, const CallInfo&) {
    Ref<PlayerScript> killer = PlayerScript::FromId(killerId);
    if (!killer || killer == avatar_ || killer == target_ || avatar_->dead) return;
    if (target_ && randomFloat(0, 1) >= 0.2f) return;
    target_ = killer;
    nextTarget_ = gameTime() + randomFloat(1, 3);
    nextShoot_ = gameTime() + randomFloat(0.1f, 0.3f);
}

// Where it goes

void BotScript::move() {
    feet_->SetSpeed(avatar_->runSpeed);
    const Vector3 prey = target_ ? target_->transform().position() : zero;
    const float distance = glm::distance(transform().position(), prey);
    const bots::Move move =
        bots::chooseMove({bool(target_), sees_, distance, !isMelee(), avatar_->isZombie(), avoidsUntil_ > gameTime()});
    switch (move) {
    case bots::Move::wander: return feet_->RandomMoveAgent();
    case bots::Move::hunt: return feet_->WalkingFollowTarget(prey);
    case bots::Move::circle: return feet_->RandomMovement(prey);
    case bots::Move::stand: return feet_->Stop();
    case bots::Move::keepAway:
        if (avoidsUntil_ < gameTime()) avoidsUntil_ = gameTime() + randomFloat(1, 4);
        return feet_->ToAvoid(prey);
    }
}

void BotScript::steer(Controls& controls) const {
    const Vector3 way = transform().directionToLocal(feet_->moveDirection());
    constexpr float idle = 0.05f;
    controls.stick = {way.x, way.z};
    controls.forward = way.z > idle;
    controls.backward = way.z < -idle;
    controls.right = way.x > idle;
    controls.left = way.x < -idle;
    controls.jump = feet_->IsJump();
}

void BotScript::OpenDoor() {
    constexpr float reach = 1;
    if (nextRay_ > gameTime() || feet_->moveDirection() == Vector3(0)) return;
    nextRay_ = gameTime() + 0.2f;
    auto door = physics::raycast(transform().position() + up, feet_->moveDirection(), reach, GameLayerMask::items);
    if (door) door->collider->object().sendUp("Activate", avatar_);
}

// Where it looks, and its shots

void BotScript::aim(Controls& controls) {
    const Vector2 now(avatar_->rotationX, avatar_->rotationY);
    Vector2 wanted = now;
    const bool fights =
        sees_ && target_ && glm::distance(transform().position(), target_->transform().position()) < bots::farthestShot;
    if (fights) {
        if (errorUntil_ < gameTime()) {
            error_ = dice().inSphere() * 0.5f;
            errorUntil_ = gameTime() + randomFloat(0.2f, 0.6f);
        }
        const Vector3 to = target_->transform().position() + up * chest + error_ - (transform().position() + up * eyes);
        wanted = {yawOf(to), glm::degrees(std::atan2(to.y, glm::length(Vector2(to.x, to.z))))};
    } else if (feet_->moveDirection() != Vector3(0)) {
        wanted = {yawOf(feet_->moveDirection()), 0};
    }
    controls.turn = bots::turn(now, wanted, frameTime());
}

void BotScript::pullTrigger(Controls& controls) {
    if (!sees_ || !target_ || target_->dead || nextShoot_ > gameTime() || !weapon()) return;
    const Vector3 to = target_->transform().position() + up * chest - (transform().position() + up * eyes);
    const float distance = glm::length(to);
    const float reach = isMelee() ? weapon()->Distance : std::min(weapon()->Distance, bots::farthestShot);
    if (distance > reach || angleBetween(avatar_->getCamRay(false).direction, to) > avatar_->config().autoaimAngle) return;
    controls.fire = controls.fireNow = true;
    if (burstUntil_ < gameTime()) {
        nextShoot_ = gameTime() + randomFloat(0.15f, 0.5f);
        burstUntil_ = nextShoot_ + randomFloat(0.3f, 1);
    }
}

// Removal

void BotScript::KickBot() { avatar_->view()->call("_kickBot", avatar_->view()->player()); }

void BotScript::_kickBot(const CallInfo&) { realtime().destroy(object()); }

}
