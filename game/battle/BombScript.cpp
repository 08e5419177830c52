#include "game/battle/BombScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"
#include "game/battle/BombController.h"
#include "game/battle/WeaponBomb.h"
#include "game/core/GameLayer.h"
#include "game/core/GameUtils.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/Conduct.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/player/Wounds.h"
#include "game/referee/Way.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/weapons/blast.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float reach = 3;              // metres
constexpr float slip = 0.5f;            // seconds for which the player may release the key
constexpr float bottomOfTheMap = -5;    // metres

BombController* bombMode() { return dynamic_cast<BombController*>(&rules()); }

}

void BombScript::describe(Describe<BombScript>& bomb) {
    bomb.field("explosionRadius", &BombScript::explosionRadius)
        .field("damage", &BombScript::damage)
        .field("reloadTime", &BombScript::reloadTime)
        .field("explosion", &BombScript::explosion)
        .field("activatedGO", &BombScript::activatedGO)
        .field("dropTrigger", &BombScript::dropTrigger)
        .field("lamp", &BombScript::lamp)
        .field("beep", &BombScript::beep)
        .field("activated", &BombScript::activated)
        .field("armed", &BombScript::armed)
        .field("timeToExplosion", &BombScript::timeToExplosion)
        .method("BecomeStatic", &BombScript::BecomeStatic)
        .method("SetPlayerId", &BombScript::SetPlayerId)
        .remote("_DoExplosion", &BombScript::_DoExplosion, From::ownerOrMaster)
        .remote("_BombDisarm", &BombScript::_BombDisarm, From::anyone)
        .remote("_Remove", &BombScript::_Remove, From::ownerOrMaster);
}

void BombScript::created() {
    const auto data = get<NetworkView>()->data.as<std::vector<Value>>({});
    activated = data.empty() || data[0].as<bool>(true);
    // A moment later, the master owns the bomb, and the planter has none and may have fallen.
    planter_ = PlayerScript::OfPlayer(get<NetworkView>()->player());
    wasCarried_ = planter_ && BombController::mayHaveBomb(*planter_, this);
    wasPlanterDead_ = planter_ && planter_->dead;
}

// Late joiners find a bomb that the other members have judged. After a long stall, the planter may be dead already.
bool BombScript::canBePlanted() const {
    constexpr float armAndAMoment = 8, fall = 1;    // metres
    const BombController* mode = bombMode();
    const NetworkView& view = *get<NetworkView>();
    if (!realtime().room() || view.wasHereFirst()) return true;
    const Ref<Conduct> conduct = planter_ ? planter_->get<Conduct>() : nullptr;
    if (!mode || !conduct) return false;
    if (view.age() > delays::longestSilence && conduct->lateness() > delays::usualPause) return true;
    const double stood = std::max(0.0, WeaponBomb::plantingTime - delays::roundTrip - conduct->lateness());
    const Vector3 place = transform().position();
    return planter_->team == 0 && !wasPlanterDead_ && mode->isSite(place, fall) && wasCarried_ &&
           conduct->hasStayed(place, armAndAMoment, conduct->isNew() ? 0 : stood) && isInReachOf(*planter_);
}

// A changed client could lay down a bomb that its avatar never had, and lead the attackers astray.
bool BombScript::canBeDropped() const {
    return !bombMode() || !realtime().room() || get<NetworkView>()->wasHereFirst() || wasCarried_;
}

// In the ground or in a wall, nobody could disarm it. The planter stands still, so his copy is at the right place.
bool BombScript::isInReachOf(const PlayerScript& avatar) const {
    constexpr float eyes = 1.6f, arm = 2.2f, bend = 1;    // metres
    const Vector3 feet = avatar.runsHere() ? avatar.transform().position() : avatar.correctPlayerPos;
    const Vector3 head = feet + up * eyes, bomb = transform().position();
    return leadsTo(head, bomb, glm::distance(head, bomb) + bend, isFreeOfCubes) &&
           glm::distance(head, bomb) < eyes + arm + bend;
}

void BombScript::start() {
    weaponId = ArmedPawn::bomb;
    seenSince_ = gameTime();
    timeToExplosion = gameTime() + countdown - get<NetworkView>()->age();
    transform().setRotation(Vector3(-90, 0, 0));
    if (activatedGO) activatedGO->setActive(activated);
    if (dropTrigger) dropTrigger->setActive(!activated);
    const bool canBeHere = activated ? canBePlanted() : canBeDropped();
    if (!canBeHere) {
        armed = activated = false;
        return end();
    }
    if (!activated) return;
    if (Tess::BCS && Tess::BCS->NO) Tess::BCS->NO->SendNetMessage("BombPlanted");
    invoke("BecomeStatic", 0.5f);
}

void BombScript::BecomeStatic() {
    if (Ref<RigidBody> body = get<RigidBody>()) body->setKinematic(true);
}

void BombScript::update() {
    const bool runsHere = get<NetworkView>()->isMine();
    if (runsHere && transform().position().y < bottomOfTheMap) return end();
    if (!activated || !armed) return;
    tick();
    watchDefenders();
    disarm();
    // The master calls the explosion if the client that runs the bomb is silent.
    const bool isSilent = fuseLeft() < -delays::roundTrip && realtime().player().isMaster();
    if (!startExp && (isSilent || (runsHere && fuseLeft() < 0))) get<NetworkView>()->call("_DoExplosion", To::all);
}

// The bomb beeps once a second at first, and faster towards the end.
void BombScript::tick() {
    constexpr float quickest = 0.12f, flash = 0.08f;
    if (gameTime() >= beepedAt_ + lerp(quickest, 1, clamp01(fuseLeft() / countdown))) {
        beepedAt_ = gameTime();
        if (beep) beep->play();
    }
    if (lamp) lamp->setActive(gameTime() < beepedAt_ + flash);
}

// Picking up

bool BombScript::canPickup(const ArmedPawn& avatar) const { return isFor(avatar) && WeaponWorld::canPickup(avatar); }

void BombScript::Pickup(ArmedPawn& avatar) {
    if (isFor(avatar)) WeaponWorld::Pickup(avatar);
}

bool BombScript::isFor(const ArmedPawn& avatar) const { return !activated && avatar.team == 0; }

void BombScript::takenBy(const CallInfo& info) {
    const Ref<PlayerScript> finder = PlayerScript::OfPlayer(info.sender);
    if (finder) BombController::noteBearer(*finder);
}

// Disarming

bool BombScript::CanActivate(const PlayerScript& avatar) const { return armed && activated && avatar.team == 1; }

void BombScript::ActivateByPlayer() {
    rechargingWeaponTick = gameTime();
    if (!std::exchange(_init, true)) rechargingWeaponStart = gameTime();
}

void BombScript::DrawActivity() const {
    tellBattle(&BattleListener::mayDo, Localize::BCS_touch_disarm, "E");
    if (_init) tellBattle(&BattleListener::goesOn, Localize::disarm_msg, gameTime() - rechargingWeaponStart, reloadTime);
}

bool BombScript::isSeenBy(const PlayerScript& avatar) const {
    const Ray look = avatar.getCamRay(true);
    const auto seen = physics::raycast(look.origin, look.direction, reach, GameLayerMask::all);
    return seen && seen->collider->object().getInParents<BombScript>().get() == this;
}

void BombScript::disarm() {
    const Ref<PlayerScript> own = Tess::BCS ? Tess::BCS->ps : nullptr;
    if (own && own->takesInput() && BombController::canDisarm(*this, *own) && isSeenBy(*own)) {
        if (TessInput::GetKey(Key::E) || TessInput::GetKey(Key::F)) ActivateByPlayer();
        DrawActivity();
    }
    if (!_init) return;
    if (gameTime() - rechargingWeaponTick > slip) {
        _init = false;
    } else if (gameTime() - rechargingWeaponStart >= reloadTime) {
        _init = false;
        get<NetworkView>()->call("_BombDisarm", To::all);
    }
}

// When a stalled line hides an arrival beside the bomb, the avatar has been there for longer than this client has seen.
void BombScript::watchDefenders() {
    if (!Tess::BCS) return;
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        const Ref<Conduct> conduct = row.ps && CanActivate(*row.ps) ? row.ps->get<Conduct>() : nullptr;
        if (!conduct) continue;
        const bool isBeside = !row.ps->dead && conduct->distanceFrom(transform().position(), 0) < 2 * reach;
        if (isBeside)
            besideSince_.try_emplace(row.onlineId, gameTime() - static_cast<float>(conduct->lateness()));
        else
            besideSince_.erase(row.onlineId);
    }
}

// Only the disarmer's client knows how long he held the key. The others check how long he has been beside the bomb.
void BombScript::_BombDisarm(const CallInfo& info) {
    constexpr float leastTime = static_cast<float>(delays::roundTrip);
    const Ref<PlayerScript> avatar = info.sender ? PlayerScript::OfPlayer(info.sender) : nullptr;
    if (!avatar || !CanActivate(*avatar) || avatar->dead) return;
    const auto beside = besideSince_.find(avatar->onlineId);
    const bool hasJustCome = info.view->wasHereFirst() && gameTime() < seenSince_ + reloadTime;
    const bool couldBe = avatar->isOwn() || hasJustCome ||
                         (beside != besideSince_.end() && gameTime() - beside->second > reloadTime - leastTime);
    isDisputed_ = !couldBe || !avatar->get<Conduct>()->hasStayed(transform().position(), 2 * reach, leastTime);
    if (isDisputed_) return;
    armed = false;
    if (BombController* mode = bombMode()) mode->BombDisarm();
    end();
}

// Explosion

// A changed program may call for the explosion long before its time. Late joiners haven't seen the bomb from its beginning.
void BombScript::_DoExplosion(const CallInfo&) {
    const NetworkView& view = *get<NetworkView>();
    const float seen = gameTime() - seenSince_, age = view.wasHereFirst() ? std::max(seen, view.age()) : seen;
    if (startExp || !activated || !armed || age < countdown - delays::longestSilence) return;
    startExp = true;
    armed = false;
    if (BombController* mode = bombMode()) mode->BombExplode();
    explode(transform().position(), {.radius = explosionRadius, .pushWithoutDamage = 3}, {});
    hurtOwn();
    if (explosion) copy(explosion, transform().position());
    end();
}

// Each client computes the damage to its own avatar, as with gas and falls. So the explosion hurts both sides, even when the
// player who planted the bomb is dead or gone.
void BombScript::hurtOwn() const {
    const Ref<PlayerScript> own = Tess::BCS ? Tess::BCS->ps : nullptr;
    if (!own || own->dead) return;
    const Vector3 chest = own->transform().position() + up;
    auto hit = make<DamageMessage>();
    hit->id_killer = playerId;
    hit->damage =
        static_cast<int16_t>(damage * blastShare(glm::distance(chest, transform().position()), explosionRadius, 0));
    hit->damagePos = chest;
    hit->damageDir = normalized(transform().position() - chest);
    if (hit->damage > 0) own->wounds->ApplyDamage(hit);
}

void BombScript::destroyed() {
    WeaponWorld::destroyed();
    tellLoss();
}

// The master owns a planted bomb, so a changed one could take it away from the attackers.
void BombScript::tellLoss() const {
    const Ref<NetworkView> view = get<NetworkView>();
    BombController* mode = activated && armed && view && !view->isMine() ? bombMode() : nullptr;
    if (mode) mode->bombTaken(isDisputed_);
}

// Only the client that runs the bomb can remove it. The others hide their copies until then.
void BombScript::end() {
    if (get<NetworkView>()->isMine())
        realtime().destroy(object());
    else
        object().setActive(false);
}

void BombScript::Remove() { get<NetworkView>()->call("_Remove", To::all); }

void BombScript::_Remove(const CallInfo&) {
    tellLoss();
    armed = activated = false;
    end();
}

}
