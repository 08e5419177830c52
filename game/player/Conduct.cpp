#include "game/player/Conduct.h"

#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/net/Connection.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/gameTypes.h"
#include "game/player/PlayerScript.h"
#include "game/player/Whereabouts.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/PlacedDevice.h"
#include "game/weapons/attacks.h"
#include "game/weapons/ballistics.h"
#include "game/weapons/hazards.h"

#include <algorithm>
#include <utility>

namespace tess {

namespace {

Victim victimOf(const NetworkView& thing, double late) {
    const Ref<Whereabouts> known = thing.get<Whereabouts>();
    return Victim::thing(thing.id, known ? known->way : Way(), thing.transform().position(), steadyTime(), late);
}

}

bool wasNear(const PlayerScript& avatar, Vector3 place, float reach) {
    const Ref<Conduct> conduct = avatar.get<Conduct>();
    const float distance =
        conduct ? conduct->distanceFrom(place, delays::longestStall) : glm::distance(avatar.transform().position(), place);
    return distance < reach + delays::copyError;
}

void Conduct::describe(Describe<Conduct>& conduct) {
    conduct.field("refusals", &Conduct::refusals_)
        .method("hasJumped", &Conduct::hasJumped)
        .remote("_HoldsWeapon", &Conduct::_HoldsWeapon);
}

void Conduct::created() {
    avatar_ = get<PlayerScript>();
    trail_.begin(get<NetworkView>());
}

void Conduct::destroyed() { trail_.end(); }

void Conduct::stream(ViewStream& stream, const CallInfo& info) {
    if (!stream.isWriting()) trail_.hearRecord(info.time);
}

// Looks at once, since the next record may come in the same frame.
void Conduct::wasMoved() {
    trail_.wasMoved();
    look();
}

void Conduct::update() {
    look();
    trail_.endFrame();
    tellWeapon();
}

// Riders and hidden avatars hold no weapon. The master gives a seat, and over a stalled line the rider hears of it later than the others.
// Until then he fires.
void Conduct::look() {
    const double now = steadyTime();
    if (!avatar_->isSeated) stoodAt_ = now;
    const bool isOnFoot = now <= stoodAt_ + trail_.late(now);
    for (int weapon : {avatar_->currentWeapon, weapon_}) {
        const bool isPossible = isOnFoot && !avatar_->isHide && avatar_->canHold(weapon);
        firing_.hold(isPossible ? weapon : -1, now);
    }
    firing_.live(avatar_->spawnTime, avatar_->isZombie(), steadyTime());
    trail_.look(*avatar_);
}

// Movement

// The dead can't walk, so what they leave behind stays where they have jumped to.
bool Conduct::hasJumped() {
    look();
    const bool hasDied = avatar_->dead && !avatar_->onlooker && avatar_->deadTime > avatar_->spawnTime;
    const float restedFor = hasDied ? gameTime() - avatar_->deadTime : 0;
    return realtime().room() && !avatar_->runsHere() &&
           (trail_.isStray() || trail_.way().hasJumped(steadyTime() - restedFor));
}

float Conduct::distanceFrom(Vector3 place, double seconds) {
    look();
    return trail_.distanceFrom(place, seconds);
}

bool Conduct::hasStayed(Vector3 place, float reach, double seconds) {
    return !hasJumped() && trail_.way().hasStayed(place, reach, seconds, steadyTime());
}

double Conduct::lateness() const { return trail_.late(steadyTime()); }

// Weapons

// Tells the other clients the weapon before its first hit, since the avatar's stream may arrive later or lose a record.
void Conduct::tellWeapon() {
    if (!avatar_->runsHere() || !realtime().room()) return;
    if (std::exchange(weapon_, avatar_->currentWeapon) != weapon_)
        avatar_->view()->call("_HoldsWeapon", To::others, avatar_->currentWeapon);
}

void Conduct::_HoldsWeapon(int weapon, const CallInfo&) {
    if (weapon != -1 && !InventoryScript::findWeapon(weapon)) return;
    look();
    weapon_ = weapon;
    look();
}

bool Conduct::takeLaunch(const std::string& projectile) {
    look();
    return Shooter{*avatar_, trail_, firing_}.takeLaunch(projectile);
}

// Hits

Shooter Conduct::asShooter() {
    look();
    trail_.hear();
    return {*avatar_, trail_, firing_};
}

Victim Conduct::asVictim(double late) {
    look();
    return {.id = avatar_->onlineId,
            .way = trail_.way(),
            .since = trail_.seenSince(steadyTime(), late),
            .isCovered = avatar_->isHide || avatar_->isSeated,
            .health = avatar_->health,
            .parts = avatar_->isSeated ? Victim::partsOfVehicle : 1};
}

bool Conduct::canBe(const Attack& attack, const CallInfo& info) {
    if (!realtime().room() || info.sender == avatar_->view()->player()) return true;
    const Ref<PlayerScript> named = PlayerScript::FromId(attack.killer);
    const Ref<PlayerScript> killer = named ? named : PlayerScript::OfPlayer(info.sender);
    const Ref<Conduct> other = killer ? killer->get<Conduct>() : nullptr;
    const double late = other ? other->lateness() : delays::longestSilence;
    const Victim victim = asVictim(late);
    const bool isShot = attack.weaponType >= 0 && named;
    if (isShot && !other) return true;
    const std::string objection = isShot ? other->asShooter().objectionTo(attack, victim)
                                         : objectionToHazard(attack, victim, info.sender, late, harms_);
    if (!objection.empty() && avatar_->isPlayedHere() && other) other->complain(attack, victim, objection);
    return objection.empty();
}

bool Conduct::canBe(const NetworkView& thing, const Attack& attack, const CallInfo& info) {
    const Ref<PlayerScript> named = PlayerScript::FromId(attack.killer);
    const Ref<PlayerScript> killer = named ? named : PlayerScript::OfPlayer(info.sender);
    const Ref<Conduct> conduct = killer ? killer->get<Conduct>() : nullptr;
    if (!conduct || !realtime().room() || (info.sender && info.sender->isLocal())) return true;
    if (attack.weaponType == WeaponType::Kick) return conduct->canKick(thing, attack.damage);
    const Victim victim = victimOf(thing, conduct->lateness());
    const std::string objection =
        attack.weaponType >= 0 && named
            ? conduct->asShooter().objectionTo(attack, victim)
            : objectionToHazard(attack, victim, info.sender, conduct->lateness(), conduct->harmsOfThings_[thing.id]);
    if (!objection.empty() && thing.isMine()) conduct->complain(attack, victim, objection);
    return objection.empty();
}

bool Conduct::canBe(const PlacedDevice& device, const Attack& attack, const CallInfo& info) {
    const Ref<ArmedPawn> killer = pawnOfSender(attack.killer, info).as<ArmedPawn>();
    return killer && device.isFoe(*killer) && canBe(*device.get<NetworkView>(), attack, info);
}

// Cars knock monsters over, which then lie there for a moment.
bool Conduct::canKick(const NetworkView& monster, int damage) {
    constexpr float around = 25;    // metres; a copy of a car follows it with a delay
    constexpr double lies = 2;      // seconds
    return monster.get<Pawn>() && damage <= ballistics::bruise && avatar_->isSeated &&
           distanceFrom(monster.transform().position()) < around &&
           harmsOfThings_[monster.id].take(avatar_->onlineId, lies, steadyTime(), lateness());
}

bool Conduct::mayFreeze(const Pawn& pawn, float seconds, const CallInfo& info) {
    if (!realtime().room() || (info.sender && info.sender == pawn.view()->player())) return true;
    const bool freezesMates = rules().traits().freezesMates;
    const Ref<Conduct> own = pawn.get<Conduct>();
    return std::ranges::any_of(world().all<Conduct>(), [&](const Ref<Conduct>& other) {
        const PlayerScript& shooter = *other->avatar_;
        if (shooter.view()->player() != info.sender || shooter.dead || (shooter.team == pawn.team && !freezesMates))
            return false;
        const double late = other->lateness();
        const Victim victim = own ? own->asVictim(late) : victimOf(*pawn.view(), late);
        return other->asShooter().takeFreeze(victim, seconds);
    });
}

// The tables let a test play the refusal again: Way::read() takes them as they are.
void Conduct::complain(const Attack& attack, const Victim& victim, const std::string& objection) {
    ++refusals_;
    const double now = steadyTime();
    if (!lines_.take(1, now)) return;
    std::string line =
        formatText("{0} hits are refused, on {1} by {2} with {3}: {4}", refusals_ - std::exchange(toldRefusals_, refusals_),
                   victim.id, attack.killer, static_cast<int>(attack.weaponType), objection);
    if (tables_.take(1, now)) line += "\n  shooter: " + trail_.way().table(now) + "\n  victim: " + victim.way.table(now);
    logWarning(line);
}

}
