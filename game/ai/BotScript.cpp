#include "game/ai/BotScript.h"

#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/ai/AutoCanon.h"
#include "game/ai/ControllerMoveScript.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/mapobjects/LukeExit.h"
#include "game/mapobjects/SwingingDoor.h"
#include "game/player/CardsReader.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/PlacedDevice.h"
#include "game/weapons/WeaponWorld.h"
#include "game/world/ItemPropsScript.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float eyes = 1.6f, chest = 1.2f, belly = 0.8f, turretsHeart = 0.6f;    // metres above the ground
constexpr size_t gunSlot = 1;
constexpr float guardReach = 5;                    // metres around a hatch
constexpr float afterBlow = 1, stepBack = 0.3f;    // seconds in which a zombie rests after a blow; at first it steps back

Vector3 heartOf(const Pawn& pawn) {
    const bool isTurret = dynamic_cast<const AutoCanon*>(&pawn);
    return pawn.transform().position() + up * (isTurret ? turretsHeart : chest);
}

}

void BotScript::describe(Describe<BotScript>& bot) {
    bot.method("KickBot", &BotScript::KickBot)
        .method("RestartSkill", &BotScript::RestartSkill)
        .remote("_ApplyDamage", &BotScript::_ApplyDamage, From::anyone)
        .remote("_kickBot", &BotScript::_kickBot, From::master);
}

Ref<Mind> Mind::ofBots(Object& avatar) { return avatar.add<BotScript>(); }

void BotScript::created() {
    avatar_ = get<PlayerScript>();
    feet_ = object().add<ControllerMoveScript>();
    nextMoveTime = gameTime() + randomFloat(0.3f, 3);
    nextShootTime = gameTime() + randomFloat(1, 3);
    RestartSkill();
}

void BotScript::think(Controls& controls) {
    feet_->setInTheWay(avatar_->presence() == Presence::living);
    const bool plays = !Tess::BCS || Tess::BCS->gameProcess == Battle::GameProcess::game;
    if (avatar_->dead || !plays || nextMoveTime > gameTime() || avatar_->ShowFreeze()) return feet_->Stop();
    findTarget();
    lookAround();
    armItself();
    chooseWeapon();
    useSkills();
    lookForThings();
    move();
    OpenDoor();
    look(controls);
    steer(controls);
    pullTrigger(controls);
}

const BotConfig& BotScript::tuning() {
    static const BotConfig usual;
    return Tess::GPS && Tess::GPS->botConfig ? *Tess::GPS->botConfig : usual;
}

// Targets

void BotScript::findTarget() {
    if (target_ && !target_->dead && _nextTarget > gameTime()) return;
    _nextTarget = gameTime() + (sees_ ? randomFloat(1, 3) : randomFloat(0.4f, 0.8f));
    if (!Tess::BCS) return;
    std::vector<bots::Other> others;
    std::vector<Ref<Pawn>> pawns;
    auto consider = [&](Pawn& pawn, bots::Other other) {
        other.position = pawn.transform().position();
        other.isSeen = !other.isMate && !other.dead && canSee(pawn);
        pawns.push_back(pawn);
        others.push_back(other);
    };
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (!row.ps || row.ps == avatar_) continue;
        consider(*row.ps, {.isMate = rules().areMates(avatar_->team, row.ps->team),
                           .dead = row.ps->presence() != Presence::living,
                           .hides = row.ps->isHide,
                           .panics = row.ps->showPanic,
                           .runsHere = row.ps->runsHere(),
                           .isChosen = row.ps == target_});
    }
    for (const Ref<AutoCanon>& turret : world().all<AutoCanon>())
        consider(*turret, {.isMate = !turret->get<PlacedDevice>()->isFoe(*avatar_), .dead = turret->dead});
    auto chosen = choosePreyBesides(tooFast(), pawns, others);
    if (!chosen) chosen = bots::choosePrey(transform().position(), others);
    const Ref<Pawn> before = target_;
    target_ = chosen ? pawns[*chosen] : nullptr;
    if (target_ == before) return;
    huntsSince_ = gameTime();
    sees_ = false;
    nextLook_ = gameTime();
}

// After a long chase without a hit, a zombie leaves this human alone for a while, but only for another one nearby.
Ref<Pawn> BotScript::tooFast() {
    constexpr float patience = 12, pause = 10;    // seconds
    if (const Ref<PlayerScript> prey = target_.as<PlayerScript>()) {
        if (prey->health < preysHealth_) huntsSince_ = gameTime();
        preysHealth_ = prey->health;
    }
    if (avatar_->isZombie() && target_ && huntsSince_ + patience < gameTime()) {
        tooFast_ = target_;
        tooFastUntil_ = gameTime() + pause;
    }
    return tooFastUntil_ > gameTime() ? tooFast_ : nullptr;
}

std::optional<size_t> BotScript::choosePreyBesides(const Ref<Pawn>& spared, std::span<const Ref<Pawn>> pawns,
                                                   std::vector<bots::Other> others) const {
    constexpr float nearby = 25;    // metres
    if (!spared) return {};
    for (size_t i = 0; i < pawns.size(); ++i) others[i].dead |= pawns[i] == spared;
    const auto chosen = bots::choosePrey(transform().position(), others);
    const bool isNear = chosen && glm::distance(others[*chosen].position, transform().position()) < nearby;
    return isNear ? chosen : std::nullopt;
}

bool BotScript::canSee(const Pawn& pawn) const {
    const Vector3 from = transform().position() + up * eyes, to = heartOf(pawn);
    const bool knows = (sees_ || remembersUntil_ > gameTime()) && target_ && &pawn == target_.get();
    if (!knows && !bots::notices(from, avatar_->getCamRay(false).direction, to)) return false;
    return !physics::raycast(from, to - from, glm::distance(from, to), GameLayerMask::solid);
}

float BotScript::distanceToTarget() const {
    return target_ ? glm::distance(transform().position(), target_->transform().position()) : 0;
}

// A reaction time before the first shot at a newly seen target.
void BotScript::lookAround() {
    if (sees_) remembersUntil_ = gameTime() + 2;
    if (nextLook_ > gameTime()) return;
    nextLook_ = gameTime() + randomFloat(0.1f, 0.2f);
    const bool saw = std::exchange(sees_, target_ && !target_->dead && canSee(*target_));
    if (!sees_ || saw) return;
    aim_.begin(heartOf(*target_), distanceToTarget(), dice());
    nextShootTime = std::max(nextShootTime, gameTime() + randomFloat(0.25f, 0.6f));
}

// The turret of that avatar for hits of this cause, or else the avatar. The gun of a vehicle has the same cause as a turret.
Ref<Pawn> BotScript::attackerOf(int killerId, int16_t weaponType) const {
    const Ref<PlayerScript> killer = PlayerScript::FromId(killerId);
    if (weaponType != WeaponType::Bot || !killer || killer->isSeated) return killer;
    for (const Ref<AutoCanon>& turret : world().all<AutoCanon>()) {
        if (!turret->dead && turret->get<PlacedDevice>()->playerId == killerId) return turret;
    }
    return {};
}

// Runs beside Wounds::_ApplyDamage: the bot turns towards its attacker.
void BotScript::_ApplyDamage(int16_t, int killerId, int16_t weaponType, int16_t, int16_t, int16_t, const CallInfo&) {
    const Ref<Pawn> killer = attackerOf(killerId, weaponType);
    if (!killer || killer == avatar_ || killer == target_ || avatar_->dead) return;
    if (target_ && sees_ && randomFloat(0, 1) >= 0.2f) return;
    target_ = killer;
    sees_ = false;
    alarm_ = killer->transform().position();
    alarmUntil_ = gameTime() + 1;
    remembersUntil_ = gameTime() + 2;
    _nextTarget = gameTime() + randomFloat(1, 3);
    nextShootTime = gameTime() + randomFloat(0.1f, 0.3f);
}

// Weapons and cards

const WeaponParamsObj* BotScript::weapon() const { return avatar_->currentWeaponParams(); }
bool BotScript::isMelee() const { return !weapon() || weapon()->weaponGroup == WeaponGroup::melee; }

bool BotScript::hasRoundsFor(int weapon) const {
    return !avatar_->hasLimitedAmmo() || avatar_->clips[weapon] >= Tess::IS->weaponParams[weapon]->UsingBullets ||
           avatar_->bullets[weapon] > 0;
}

void BotScript::chooseWeapon() {
    constexpr float safe = 2.5f, blast = 5;
    if (!weapon()) return avatar_->ChoseFirstAvailWeapon();
    const float distance = sees_ ? distanceToTarget() : bots::farthestShot;
    if (!isMelee()) {
        const float tooNear = weapon()->weaponGroup == WeaponGroup::special ? blast : bots::armLength;
        if (distance < tooNear || !hasRoundsFor(avatar_->currentWeapon)) return avatar_->ChangeWeaponSlot(0);
        const bool isLow = 2 * avatar_->clips[avatar_->currentWeapon] < weapon()->clipSize[weapon()->currentClipSizeIndex];
        if (isLow && !sees_ && remembersUntil_ < gameTime()) avatar_->ReloadGun();
        return;
    }
    const FastInventar gun = avatar_->fastInventar()[gunSlot];
    const bool bursts =
        gun.is(InventarType::weapons) && Tess::IS->weaponParams[gun.Num]->weaponGroup == WeaponGroup::special;
    if (!avatar_->isZombie() && distance > (bursts ? blast + 1 : safe) && gun.is(InventarType::weapons) &&
        hasRoundsFor(gun.Num))
        avatar_->ChoseFirstAvailWeapon();
}

void BotScript::RestartSkill() { NextActiveSkill = gameTime() + static_cast<float>(randomInt(2, 5)); }

// Uses the bot's card when an opponent is in sight.
void BotScript::useSkills() {
    if (!sees_ || NextActiveSkill > gameTime() || avatar_->slots.empty()) return;
    const Slot& card = avatar_->slots[0];
    if (card.blockAtAir && !avatar_->grounded) return;
    NextActiveSkill = gameTime() + randomFloat(card.cooldown, card.cooldown + 10);
    for (const auto* effect : card.activeEffects) avatar_->startRoutine(CardsReader::ActiveSkill(effect, card, avatar_));
}

// In the infection, a bot that hasn't found a gun for some time gets one.
void BotScript::armItself() {
    const bool isMissing = rules().traits().hasZombies && !avatar_->isZombie() && avatar_->fastInventar()[gunSlot].Type < 0;
    if (!isMissing)
        gunDue_ = 0;
    else if (gunDue_ == 0)
        gunDue_ = gameTime() + static_cast<float>(randomInt(5, 15));
    else if (gunDue_ < gameTime())
        avatar_->GiveRandomWeapon();
}

// Movement

bool BotScript::isHunted() const {
    return rules().traits().hasZombies && !avatar_->isZombie() && Tess::BCS && Tess::BCS->count().living[0] > 0;
}

bool BotScript::needsGun() const {
    const FastInventar gun = avatar_->fastInventar()[gunSlot];
    return !gun.is(InventarType::weapons) || !hasRoundsFor(gun.Num);
}

void BotScript::lookForThings() {
    if (nextSearch_ > gameTime()) return;
    nextSearch_ = gameTime() + randomFloat(0.5f, 1);
    gun_ = exit_ = {};
    if (!rules().traits().hasZombies) return;
    auto nearest = [this](std::optional<Vector3>& known, float reach, Vector3 place) {
        const float distance = glm::distance(transform().position(), place);
        if (distance < (known ? glm::distance(transform().position(), *known) : reach)) known = place;
    };
    for (const Ref<LukeExit>& hatch : world().all<LukeExit>()) {
        if (hatch->state == LukeExit::open) nearest(exit_, std::numeric_limits<float>::max(), hatch->transform().position());
    }
    // Humans notice an open hatch only after some time.
    if (!exit_)
        exitDue_ = 0;
    else if (exitDue_ == 0)
        exitDue_ = gameTime() + (avatar_->isZombie() ? 0 : randomFloat(14, 28));
    if (exitDue_ > gameTime() || (exit_ && avatar_->isZombie() && isGuarded(*exit_))) exit_ = {};
    constexpr float worthTheWay = 25;    // metres to a gun that the bot still fetches
    if (avatar_->isZombie() || !needsGun()) return;
    for (const Ref<WeaponWorld>& weapon : WeaponWorld::weaponList)
        nearest(gun_, worthTheWay, weapon->transform().position());
}

// True when enough zombies are nearer to the hatch than the bot. More of them would only bar each other's way.
bool BotScript::isGuarded(Vector3 hatch) const {
    constexpr int enough = 3;
    const float distance = std::min(guardReach, glm::distance(transform().position(), hatch));
    return std::ranges::count_if(Tess::BCS->playersInfo, [&](const PlayerInfo& row) {
               return row.ps && row.ps->isZombie() && row.ps->presence() == Presence::living &&
                      glm::distance(row.ps->transform().position(), hatch) < distance;
           }) >= enough;
}

// Zombies that the bot sees or hears.
std::vector<Vector3> BotScript::hunters() const {
    constexpr float heard = 12;    // metres
    std::vector<Vector3> places;
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (!row.ps || !row.ps->isZombie() || row.ps->presence() != Presence::living) continue;
        const Vector3 place = row.ps->transform().position();
        const bool isNear = glm::distance(transform().position(), place) < heard;
        if (isNear || (sees_ && row.ps == target_)) places.push_back(place);
    }
    return places;
}

void BotScript::move() {
    planFight();
    feet_->SetSpeed(avatar_->runSpeed);
    const Vector3 prey = target_ ? target_->transform().position() : zero;
    if (const float rest = staysUntil_ - gameTime(); rest > 0)
        return rest > afterBlow - stepBack ? feet_->ToAvoid(prey) : feet_->Stop();
    move_ = bots::chooseMove({.hasPrey = bool(target_),
                              .sees = sees_,
                              .distance = distanceToTarget(),
                              .isArmed = !isMelee(),
                              .isZombie = avatar_->isZombie(),
                              .avoids = timeToAvoid > gameTime(),
                              .roams = roams_ || feet_->runsAnywhere(),
                              .isHunted = isHunted(),
                              .flees = fleesUntil_ > gameTime(),
                              .seesGun = gun_.has_value(),
                              .seesExit = exit_.has_value(),
                              .isAtExit = exit_ && glm::distance(transform().position(), *exit_) < guardReach});
    switch (move_) {
    case bots::Move::wander: return feet_->RandomMoveAgent();
    case bots::Move::hunt: return feet_->WalkingFollowTarget(prey);
    case bots::Move::circle: return feet_->RandomMovement(prey);
    case bots::Move::stand: return feet_->Stop();
    case bots::Move::keepAway: return feet_->ToAvoid(prey);
    case bots::Move::flee: return feet_->Retreat(hunters(), true);
    case bots::Move::hide: return feet_->Retreat(hunters(), false);
    case bots::Move::fetchGun: return feet_->WalkingFollowTarget(*gun_);
    case bots::Move::escape: return feet_->WalkingFollowTarget(*exit_);
    case bots::Move::guard: return feet_->Guard(*exit_);
    }
}

// In a close fight the bot backs off for 1 to 4 s, then stands. Without a target it alternates between wandering and seeking
// others.
void BotScript::planFight() {
    if (sees_ && distanceToTarget() < bots::nearestFight && nextPlan_ < gameTime()) {
        timeToAvoid = gameTime() + randomFloat(1, 4);
        nextPlan_ = timeToAvoid + randomFloat(1, 3);
    }
    const float health = static_cast<float>(avatar_->health) / static_cast<float>(std::max(1, avatar_->maxHealth));
    if (isHunted() && !avatar_->super && sees_ && bots::isTimeToFlee(distanceToTarget(), !isMelee(), health))
        fleesUntil_ = gameTime() + randomFloat(1.5f, 3);
    if (nextTrip_ > gameTime()) return;
    nextTrip_ = gameTime() + randomFloat(8, 16);
    roams_ = randomFloat(0, 1) < 0.4f && (!avatar_->isZombie() || exit_);
}

void BotScript::steer(Controls& controls) const {
    const Vector3 way = transform().directionToLocal(feet_->moveDirection());
    constexpr float idle = 0.05f;
    controls.stick = {way.x, way.z};
    controls.forward = way.z > idle;
    controls.backward = way.z < -idle;
    controls.right = way.x > idle;
    controls.left = way.x < -idle;
    controls.jump = feet_->IsJump() || avatar_->typePhys == CubePhys::water;
    controls.down = move_ == bots::Move::hide && feet_->rests();
    if (!canRun(way)) return;
    controls.sprint = true;
    controls.right = controls.left = false;
}

// True when the bot has turned its back to its hunter.
bool BotScript::runsAway() const { return move_ == bots::Move::flee || move_ == bots::Move::escape; }

// The bot sprints straight ahead when it has no target to fire at.
bool BotScript::canRun(Vector3 way) const {
    constexpr float straight = 5, almost = 0.98f, leap = 1.8f;
    const bool isBusy = sees_ && !runsAway() && !(avatar_->isZombie() && distanceToTarget() > leap);
    if (isBusy || way.z < almost || !avatar_->canSprint() || avatar_->isSlowed() || avatar_->rechargingWeapon) return false;
    const auto ahead = feet_->pointAhead(straight);
    if (!ahead) return false;
    const Vector3 there = transform().pointToLocal(*ahead);
    return there.z > almost * straight && std::abs(there.y) < 1;
}

// Opens a door in the bot's way if players can open it, too. The bot walks around a leaf that is already open.
void BotScript::OpenDoor() {
    constexpr float reach = 1;
    if (feet_->CollisionAndStop() != ControllerMoveScript::Flag::Stuck) return;
    auto door = physics::raycast(transform().position() + up, feet_->moveDirection(), reach, GameLayerMask::items);
    if (!door) return;
    Object& leaf = door->collider->object();
    const Ref<SwingingDoor> swinging = leaf.getInParents<SwingingDoor>();
    if (swinging && swinging->isOpen()) return feet_->goAround(leaf.transform().position(), door->collider->bounds().center);
    const Ref<ItemPropsScript> item = leaf.getInParents<ItemPropsScript>();
    if (nextRayTime > gameTime() || !item || !item->canActivate) return;
    leaf.sendUp("Activate", avatar_);
    nextRayTime = gameTime() + 1;
}

// View and shots

Vector2 BotScript::lookAt(Vector3 point) const {
    const Vector3 to = point - (transform().position() + up * eyes);
    return {yawOf(to), glm::degrees(std::atan2(to.y, glm::length(Vector2(to.x, to.z))))};
}

// The bot looks ahead on its way, and sometimes to the side.
Vector2 BotScript::lookWhileWalking() {
    constexpr float ahead = 3, slopes = 0.6f;
    if (nextGlance_ < gameTime()) {
        glance_ = randomFloat(30, 80) * (randomFloat(0, 1) < 0.5f ? -1.f : 1.f);
        glanceUntil_ = gameTime() + randomFloat(0.3f, 0.8f);
        nextGlance_ = glanceUntil_ + randomFloat(2, 6);
    }
    const float aside = glanceUntil_ > gameTime() ? glance_ : 0;
    if (const auto point = feet_->pointAhead(ahead)) {
        const Vector2 look = lookAt(*point + up * eyes);
        return {look.x + aside, look.y * slopes};
    }
    if (feet_->moveDirection() != Vector3(0)) return {yawOf(feet_->moveDirection()) + aside, 0};
    return {feet_->rests() ? feet_->outlook() + aside : avatar_->rotationX + aside * 0.1f, 0};
}

void BotScript::look(Controls& controls) {
    const Vector2 now(avatar_->rotationX, avatar_->rotationY);
    Vector2 wanted;
    if (isAtHandsReach())
        wanted = lookAt(whereToHit());
    else if (sees_ && target_ && !runsAway() && distanceToTarget() < bots::farthestShot)
        wanted = lookAt(aim_.follow(heartOf(*target_), distanceToTarget(), frameTime(), dice()));
    else if (alarmUntil_ > gameTime())
        wanted = lookAt(alarm_ + up * chest);
    else
        wanted = lookWhileWalking();
    controls.turn = bots::turn(now, wanted, frameTime(), tuning().rotationXTime);
}

// A blow needs no aiming: it hits an opponent within reach.
bool BotScript::isAtHandsReach() const {
    constexpr float near = 3.5f;
    return sees_ && target_ && !runsAway() && isMelee() && distanceToTarget() < near;
}

// Blows go to the belly, because a blow at eye level would always be a headshot.
Vector3 BotScript::whereToHit() const {
    return isMelee() ? target_->transform().position() + up * belly : heartOf(*target_);
}

void BotScript::pullTrigger(Controls& controls) {
    if (!sees_ || !target_ || target_->dead || nextShootTime > gameTime() || !weapon()) return;
    constexpr float sureBlow = 1.7f;    // metres from the eyes; a short reach lets players run away
    const Vector3 to = whereToHit() - (transform().position() + up * eyes);
    const float distance = glm::length(to);
    const float reach = std::min(weapon()->Distance, isMelee() ? sureBlow : bots::farthestShot);
    constexpr float widthOfBlow = 20, halfOfBody = 0.3f;                      // degrees, metres
    const float nearness = glm::degrees(std::atan2(halfOfBody, distance));    // near targets are hard to miss
    const float off = std::max(0.f, angleBetween(avatar_->getCamRay(false).direction, to) - (isMelee() ? 0 : nearness));
    if (!isMelee() && off > tuning().lostFocusAngle)
        nextShootTime = gameTime() + randomFloat(0.1f, 0.3f);    // it has lost him
    if (distance > reach || off > (isMelee() ? widthOfBlow : avatar_->config().autoaimAngle)) return;
    controls.fire = controls.fireNow = true;
    if (isMelee()) {
        nextShootTime = gameTime() + randomFloat(0.7f, 1.5f);
        if (avatar_->isZombie()) staysUntil_ = gameTime() + afterBlow;    // a zombie stops for a moment after a blow
    } else if (burstUntil_ < gameTime()) {
        nextShootTime = gameTime() + randomFloat(0.15f, 0.5f);
        burstUntil_ = nextShootTime + randomFloat(0.3f, 1);
    }
}

// Removal

void BotScript::KickBot() { avatar_->view()->call("_kickBot", avatar_->view()->player()); }

void BotScript::_kickBot(const CallInfo&) { realtime().destroy(object()); }

}
