#include "game/player/Conduct.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/GameUtils.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/player/PlayerScript.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/rules/spawnPlaces.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/BulletExplosiveScript.h"
#include "game/weapons/FreezeBullet.h"
#include "game/weapons/PlacedDevice.h"
#include "game/weapons/RocketScript.h"
#include "game/weapons/WeaponScript.h"
#include "game/weapons/attacks.h"
#include "game/weapons/ballistics.h"
#include "game/weapons/flights.h"
#include "game/world/MapTrigger.h"
#include "game/world/WireScript.h"
#include "game/world/WorldHolderScript.h"
#include "game/world/bottom.h"

#include <algorithm>

namespace tess {

namespace {

constexpr double tolerance = 0.85;    // share of the normal time that an action must take at least
constexpr int partsOfVehicle = 8;     // also of a monster; a burst hits them one by one, and so everybody who sits there

bool reaches(Vector3 blast, Vector3 victim) { return GameUtils::ExplosionRaycast(blast, victim, 1) > 0; }

// On the ground that bots know; 0 if no way leads there.
double secondsOfWalk(Vector3 from, Vector3 to) {
    const Ref<NavigationMesh> ground = NavigationMesh::current();
    if (!ground || !ground->map()) return 0;
    double way = 0;
    const std::vector<Vector3> corners = ground->map()->path(from, to);
    for (size_t i = 1; i < corners.size(); ++i) way += glm::distance(corners[i - 1], corners[i]);
    return way / delays::sprint;
}

}

// Avatars may fall below the map and be thrown above it.
bool isOnMap(Vector3 place) {
    constexpr float around = 50, above = 300, largest = 10'000;    // metres
    const bool isKnown = Tess::WHS && Tess::WHS->sizeX > 0;
    const float width = isKnown ? static_cast<float>(Tess::WHS->sizeX) + around : largest;
    const float length = isKnown ? static_cast<float>(Tess::WHS->sizeZ) + around : largest;
    const float height = isKnown ? static_cast<float>(Tess::WHS->sizeY) + above : largest;
    return place.x > -around && place.x < width && place.z > -around && place.z < length && place.y > hiddenBelow &&
           place.y < height;
}

bool wasNear(const PlayerScript& avatar, Vector3 place, float reach) {
    const Ref<Conduct> conduct = avatar.get<Conduct>();
    const float distance =
        conduct ? conduct->distanceFrom(place, delays::longestStall) : glm::distance(avatar.transform().position(), place);
    return distance < reach + delays::copyError;
}

void Conduct::describe(Describe<Conduct>& conduct) { conduct.remote("_HoldsWeapon", &Conduct::_HoldsWeapon); }

void Conduct::created() {
    madeAt_ = recordAt_ = lookedAt_ = steadyTime();
    const Ref<NetworkView> view = get<NetworkView>();
    if (!view) return;
    way_ = std::exchange(waysBefore()[view->id], {});
    const Ref<NetworkPlayer> owner = view->player();
    if (!owner) return;
    // A stall delays the avatar and its first records together.
    if (const auto known = linesBefore().find(owner->userId); known != linesBefore().end()) line_ = known->second;
    else line_.hear(madeAt_ - std::min<double>(view->age(), delays::longestSilence));
}

void Conduct::destroyed() {
    const double now = steadyTime();
    std::erase_if(waysBefore(), [&](const auto& entry) {
        return entry.second.empty() || entry.second.last().time + delays::longestSilence < now;
    });
    std::erase_if(linesBefore(), [now](const auto& entry) { return entry.second.isRested(now); });
    const Ref<NetworkView> view = get<NetworkView>();
    if (!view) return;
    waysBefore()[view->id] = std::move(way_);
    if (const Ref<NetworkPlayer> owner = view->player()) linesBefore()[owner->userId] = line_;
}

// A lost connection removes all avatars, and after the reconnect others still hit them where they were. In the next battle,
// other avatars have the same ids.
std::map<int, Way>& Conduct::waysBefore() {
    static auto& ways = *new std::map<int, Way>;    // avatars may be destroyed after all other static objects
    static auto& battle = *new Ref<Battle>;
    if (!Tess::BCS || battle != Tess::BCS) ways.clear();
    battle = Tess::BCS;
    return ways;
}

// A member who joins again and again isn't forgiven more stalls than others.
std::map<std::string, Lateness>& Conduct::linesBefore() {
    static auto& lines = *new std::map<std::string, Lateness>;
    return lines;
}

void Conduct::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) return;
    recordAt_ = steadyTime();
    line_.hear(recordAt_, recordAt_ - lookedAt_);
    isTold_ = true;
    if (!toldAt_) toldAt_ = recordAt_;
}

// Looks at once, since the next record may come in the same frame.
void Conduct::wasMoved() {
    isTold_ = true;
    look();
}

void Conduct::update() {
    look();
    lookedAt_ = steadyTime();
    tellWeapon();
}

// Updates the record of this avatar. Calls arrive between frames, so each check calls this first.
void Conduct::look() {
    if (!avatar_) avatar_ = get<PlayerScript>();
    if (!avatar_) return;
    const double now = steadyTime();
    for (int weapon : {avatar_->currentWeapon, weapon_}) heldUntil_[weapon] = now;
    // A seat carries its avatar, whatever the avatar's client tells.
    const bool isKnown = avatar_->runsHere() || avatar_->isSeated;
    const Vector3 place = isKnown ? avatar_->transform().position() : avatar_->correctPlayerPos;
    // A copy runs on between two records, and only they tell where its avatar is.
    const bool isTold = std::exchange(isTold_, false) || isKnown;
    if (isTold && place.y > hiddenBelow) seenAt_ = now;
    const bool isNews =
        isTold || (!isOlderThanHere(now) && (!hasPlace_ || glm::distance(place, way_.last().place) > delays::copyError));
    if (isNews && place.y > hiddenBelow && !avatar_->dead) follow(place, now);
}

// After a cut, the avatar is made anew where its first life began, and only its next record tells where it is.
bool Conduct::isOlderThanHere(double now) const {
    constexpr double moment = 1;
    return !toldAt_ && avatar_->view()->age() > now - madeAt_ + moment;
}

// Movement

void Conduct::follow(Vector3 place, double now) {
    constexpr double moment = 0.5;    // seconds
    const bool isBorn = beginsLife(place);
    if (isBorn && !way_.empty()) lastLifesEnd_ = way_.last().place;
    if (!isBorn && isFromLastLife(place, now)) return;
    const bool isOpen = isBorn || isArriving(now) || isCarried(place, now);
    if (way_.empty() && !isOpen) arrive(place, now);
    Way::Step step{.time = now, .place = place, .late = avatar_->runsHere() ? 0 : line_.at(now), .isFree = isOpen};
    if (avatar_->isSeated) rodeAt_ = now;
    step.isRidden = now - rodeAt_ < delays::usualPause + step.late;    // the first record after a ride may be older than its end
    if (!way_.empty() && !isOpen && !step.isRidden && !avatar_->runsHere()) {
        const Way::Step& last = way_.last();
        const double gone = now - last.time + step.late + moment;
        const bool isRun = glm::distance(last.place, place) < delays::fastestSprint * gone;
        step.isBlocked = isThroughCubes(place, now);
        if (!isRun) step.walk = secondsOfWalk(last.place, place);
    }
    way_.add(step);
    hasPlace_ = true;
}

// A new avatar begins where lives begin, so one that appears elsewhere has come from there.
void Conduct::arrive(Vector3 place, double now) {
    const std::vector<Vector3> births = allSpawnPlaces();
    const auto near = std::ranges::min_element(births, {}, [&](Vector3 each) { return glm::distance(each, place); });
    if (near != births.end()) way_.add({now, *near});
}

// The avatars that were here before this client can be anywhere, and their first records tell the true places.
bool Conduct::isArriving(double now) const {
    return avatar_->view()->wasHereFirst() &&
           (!hasPlace_ || now < (toldAt_ ? toldAt_ + delays::roundTrip : madeAt_ + delays::longestSilence));
}

// Claims has judged whether there is another life. In game types with fixed spawn places, it begins at one of them, or where the
// last one has ended.
bool Conduct::beginsLife(Vector3 place) {
    if (std::exchange(bornAt_, avatar_->spawnTime) == avatar_->spawnTime) return false;
    if (!rules().traits().hasFixedSpawns && !rules().traits().isDeathmatch) return true;
    const std::vector<Vector3> births = allSpawnPlaces();
    return births.empty() ||
           std::ranges::any_of(births, [&](Vector3 each) { return glm::distance(each, place) < delays::copyError; });
}

// The master moves living avatars to their bases when he begins a round. Their clients hear of it later than this one, so their
// next records still tell the old place.
bool Conduct::isFromLastLife(Vector3 place, double now) {
    if (!lastLifesEnd_) return false;
    const Way::Step& birth = way_.last();
    const bool isOld = glm::distance(birth.place, *lastLifesEnd_) > delays::copyError &&
                       glm::distance(place, *lastLifesEnd_) < glm::distance(place, birth.place) &&
                       now < birth.time + delays::roundTrip + line_.at(now);
    if (!isOld) lastLifesEnd_.reset();
    return isOld;
}

// Asked between two records that follow each other closely. After a pause, the avatar may have taken any way.
bool Conduct::isThroughCubes(Vector3 place, double now) const {
    constexpr float longest = 5, detour = 1.5f;    // metres
    const float way = glm::distance(way_.last().place, place);
    const bool isClose =
        way < longest && now - lookedAt_ < delays::usualPause && line_.at(now) < delays::usualPause;
    return isClose && !isWalkable(way_.last().place, place, way + detour, isFreeOfCubes);
}

// By a trigger that teleports avatars that touch it.
bool Conduct::isCarried(Vector3 place, double now) const {
    if (way_.empty()) return false;
    const Way::Step& last = way_.last();
    const float seconds = static_cast<float>(std::min(now - last.time, delays::usualPause) + line_.at(now));
    const float way = glm::distance(last.place, place);
    if (way < delays::copyError) return false;
    const float run = delays::copyError + delays::fastestSprint * (seconds + static_cast<float>(delays::usualPause));
    return std::ranges::any_of(world().all<MapTrigger>(), [&](const Ref<MapTrigger>& trigger) {
        return trigger->triggerType == TriggerType::teleport &&
               way_.distanceTo(trigger->transform().position(), last.time) < run &&
               std::ranges::any_of(
                   trigger->wires,
                   [&](const Ref<WireScript>& wire) {
                       return wire && glm::distance(Vector3(wire->targetCube), place) < delays::copyError;
                   });
    });
}

// Seconds of the avatar's way that this client may not know yet.
double Conduct::unseen(double now) const {
    return std::max(line_.at(now), std::min(now - recordAt_, delays::longestSilence));
}

bool Conduct::hasJumped() {
    look();
    return realtime().room() && avatar_ && !avatar_->runsHere() && way_.hasJumped(steadyTime());
}

// Calls can overtake the records of the avatar's way on a slow line.
float Conduct::distanceFrom(Vector3 place, double seconds) {
    look();
    const double now = steadyTime(), late = unseen(now);
    if (isArriving(now)) return 0;
    if (way_.empty()) return glm::distance(transform().position(), place);
    return std::max(0.f, way_.distanceTo(place, now - seconds - late) - delays::sprint * static_cast<float>(late));
}

bool Conduct::hasStayed(Vector3 place, float reach, double seconds) {
    return !hasJumped() && way_.hasStayed(place, reach, seconds, steadyTime());
}

// Weapon

// Tells the other clients the weapon before its first hit, since the avatar's stream may arrive later or lose a record.
void Conduct::tellWeapon() {
    if (!avatar_ || !avatar_->runsHere() || !realtime().room()) return;
    if (std::exchange(weapon_, avatar_->currentWeapon) != weapon_)
        avatar_->view()->call("_HoldsWeapon", To::others, avatar_->currentWeapon);
}

void Conduct::_HoldsWeapon(int weapon, const CallInfo&) {
    if (weapon != -1 && !InventoryScript::findWeapon(weapon)) return;
    look();
    weapon_ = weapon;
    look();
}

// A new copy may not know the avatar's weapon yet.
bool Conduct::hasHeld(int weapon, double now) const {
    constexpr double moment = 1;
    const bool isUnknown = heldUntil_.empty() || heldUntil_.rbegin()->first < 0;
    if (isUnknown && now < madeAt_ + delays::longestSilence) return true;
    // A client that has just come back knows only an old weapon until the first record.
    if (avatar_->view()->wasHereFirst() && isArriving(now)) return true;
    const auto held = heldUntil_.find(weapon);
    return held != heldUntil_.end() && now - held->second < moment + line_.at(now);
}

double Conduct::lateness() const { return line_.at(steadyTime()); }

bool Conduct::takeLaunch(const std::string& projectile) {
    constexpr double pauseOfItems = 2, together = 4;    // seconds; a card can throw a grenade beside the one of an item
    look();
    const double now = steadyTime(), late = line_.at(now);
    const std::vector<int> launchers = launchersOf(projectile);
    const auto isHeld = [&](int weapon) { return hasHeld(weapon, now); };
    const auto held = std::ranges::find_if(launchers, isHeld);
    if (!launchers.empty() && held == launchers.end()) return false;
    const double pause = launchers.empty()
                             ? pauseOfItems
                             : ballistics::shortestInterval(*InventoryScript::findWeapon(*held), avatar_->characterConf);
    const double saved = launchers.empty() ? together : pause;
    return launches_.try_emplace(projectile, saved).first->second.take(tolerance * pause, now, late);
}

// Hits

Conduct::Victim Conduct::asVictim(double late) {
    look();
    const double now = steadyTime();
    // After a cut, others see the avatar for a while where it was before.
    const double here = now - madeAt_;
    const bool isBack = here < delays::longestSilence && avatar_->view()->age() > here + 1;
    return {.id = avatar_->onlineId,
            .way = way_,
            .since = isBack ? 0 : now - delays::roundTrip - late,
            .isCovered = avatar_->isHide || avatar_->isSeated,
            .health = avatar_->health,
            .parts = avatar_->isSeated ? partsOfVehicle : 1};
}

// The client that judges hits on a monster or a vehicle runs it.
Conduct::Victim Conduct::asVictim(const NetworkView& thing) {
    constexpr float stride = 2.5f;
    const double now = steadyTime();
    Victim victim{.id = thing.id, .since = now, .stride = stride, .isCovered = true, .parts = partsOfVehicle};
    victim.way.add({now, thing.transform().position()});
    return victim;
}

bool Conduct::canBe(const Attack& attack, const CallInfo& info) {
    look();
    if (!avatar_ || !realtime().room() || info.sender == avatar_->view()->player()) return true;
    const Ref<PlayerScript> sender = PlayerScript::OfPlayer(info.sender), killer = PlayerScript::FromId(attack.killer);
    const Ref<Conduct> other = (killer ? killer : sender) ? (killer ? killer : sender)->get<Conduct>() : nullptr;
    const Victim victim = asVictim(other ? other->line_.at(steadyTime()) : delays::longestSilence);
    const bool isShot = attack.weaponType >= 0 && killer;
    if (isShot && !other) return true;
    const std::string objection =
        isShot ? other->objectionToShot(attack, victim) : objectionToHazard(attack, victim, info, other.get());
    if (objection.empty()) return true;
    if (avatar_->isPlayedHere() && other) other->complain(attack, victim, objection);
    return false;
}

bool Conduct::canBe(const NetworkView& thing, const Attack& attack, const CallInfo& info) {
    const Ref<PlayerScript> killer = PlayerScript::FromId(attack.killer);
    const Ref<Conduct> conduct = killer ? killer->get<Conduct>() : nullptr;
    if (!conduct || attack.weaponType < 0 || !realtime().room() || (info.sender && info.sender->isLocal())) return true;
    const Victim victim = asVictim(thing);
    const std::string objection = conduct->objectionToShot(attack, victim);
    if (!objection.empty()) conduct->complain(attack, victim, objection);
    return objection.empty();
}

// The tables let a test play the refusal again: Way::read() takes them as they are.
void Conduct::complain(const Attack& attack, const Victim& victim, const std::string& objection) {
    ++refused_;
    const double now = steadyTime();
    if (!lines_.take(1, now)) return;
    std::string line = formatText("{0} hits are refused, on {1} by {2} with {3}: {4}", std::exchange(refused_, 0), victim.id,
                                  attack.killer, static_cast<int>(attack.weaponType), objection);
    if (tables_.take(1, now)) line += "\n  shooter: " + way_.table(now) + "\n  victim: " + victim.way.table(now);
    logWarning(line);
}

// Called for the killer, as all below here that judge a shot.
std::string Conduct::objectionToShot(const Attack& attack, const Victim& victim) {
    look();
    const double now = steadyTime();
    line_.hear(now, now - lookedAt_);
    const WeaponParamsObj* weapon = InventoryScript::findWeapon(attack.weaponType);
    const std::string projectile = projectileInFlight(attack.weaponType);
    if (weapon && !projectile.empty()) return objectionToBlast(*weapon, projectile, victim);
    if (!weapon || !hasHeld(attack.weaponType, now)) return "it holds " + std::to_string(avatar_->currentWeapon);
    if (!hasPlace_) return now > madeAt_ + delays::longestSilence ? "nobody knows its place" : "";
    // A changed program could hold back the records of its avatar, or bury the copies.
    if (toldAt_ && now - seenAt_ > delays::roundTrip + line_.at(now)) return "nobody can see it";
    if (victim.way.empty()) return "";
    const ShotReferee referee{way_, victim.way, now, unseen(now), victim.since};
    std::string objection = referee.objectionToPlace(weapon->Distance + avatar_->characterConf.AoeRadius);
    if (objection.empty()) objection = objectionToRate(*weapon, victim);
    if (objection.empty()) objection = objectionToSight(referee, *weapon, attack, victim);
    return objection;
}

// A bullet hits one victim, and a blow or a burst may hit several.
std::string Conduct::objectionToRate(const WeaponParamsObj& weapon, const Victim& victim) {
    constexpr double jitter = 0.7;    // seconds
    const double now = steadyTime(), late = line_.at(now);
    const Asset<Template>& bullet = weapon.bulletGo.get();
    const bool bursts = bullet && bullet->root().get<BulletExplosiveScript>();
    const bool hitsOne = weapon.weaponGroup != WeaponGroup::melee && bullet && !bursts && !victim.isCovered;
    const int hits = weapon.weaponGroup == WeaponGroup::shotgun ? ballistics::pellets : bursts ? victim.parts : 1;
    Pace& pace = hits_.try_emplace(hitsOne ? 0 : victim.id, jitter).first->second;
    if (pace.isInDebt(now, late)) return "no weapon fires so fast";
    pace.spend(tolerance * ballistics::shortestInterval(weapon, avatar_->characterConf) / hits, now, late);
    return "";
}

std::string Conduct::objectionToSight(const ShotReferee& referee, const WeaponParamsObj& weapon, const Attack& attack,
                                      const Victim& victim) {
    constexpr float moment = 0.1f;    // seconds for which an answer holds
    if (!toldAt_ && isArriving(referee.now)) return "";
    const Asset<Template>& bullet = weapon.bulletGo.get();
    const Ref<BulletExplosiveScript> burst = bullet ? bullet->root().get<BulletExplosiveScript>() : nullptr;
    const bool isBlow = weapon.weaponGroup == WeaponGroup::melee;
    if (!isBlow && !(bullet && bullet->root().get<BulletScript>())) return "";
    const float around =
        victim.stride + (burst ? burst->explosionRadius : 0) + (isBlow ? avatar_->characterConf.AoeRadius : 0);
    View& view = views_[victim.id];
    if (gameTime() >= view.until) view = {gameTime() + moment, referee.objectionToSight(around, isFreeOfCubes)};
    return view.objection.empty() || isSpared(attack, victim) ? "" : view.objection;
}

// On bad lines, a few honest hits seem to go through a wall. So one counts in half a minute, unless it would kill.
bool Conduct::isSpared(const Attack& attack, const Victim& victim) {
    return attack.damage < victim.health && doubtful_.take(1, steadyTime());
}

std::string Conduct::objectionToBlast(const WeaponParamsObj& weapon, const std::string& projectile, const Victim& victim) {
    const Ref<NetworkPlayer> member = avatar_->view()->player();
    const double now = steadyTime(), late = line_.at(now);
    std::string objection = "nobody has seen it fly";
    for (const std::shared_ptr<Flight>& flight : flights().of(member ? member->number() : 0, now)) {
        if (flight->projectile != projectile) continue;
        objection = HazardReferee{victim.way, late, victim.since, reaches}.objectionToBlast(*flight);
        if (objection.empty() && flight->hurts(victim.id, victim.isCovered)) return "";
        if (objection.empty()) objection = "it has hurt already";
        objection += "\n  flight: " + flight->way.table(now);
    }
    const Asset<Template> shot = WeaponScript::projectileOf(weapon.id);
    const Ref<RocketScript> rocket = shot ? shot->root().get<RocketScript>() : nullptr;
    return rocket && late > delays::usualPause ? objectionToLateRocket(weapon, rocket->explosionRadius, victim) : objection;
}

// After a stall, copies fire some rockets from where the shooter was before, and skip others. So only the shooter's view counts.
std::string Conduct::objectionToLateRocket(const WeaponParamsObj& weapon, float radius, const Victim& victim) {
    if (!hasPlace_ || victim.way.empty()) return "";
    const double now = steadyTime();
    if (!hasHeld(weapon.id, now)) return "nobody has seen it fly";
    const ShotReferee referee{way_, victim.way, now, unseen(now), victim.since};
    std::string objection = referee.objectionToPlace(weapon.Distance);
    if (objection.empty()) objection = objectionToRate(weapon, victim);
    if (objection.empty()) objection = referee.objectionToSight(victim.stride + radius, isFreeOfCubes);
    return objection;
}

bool Conduct::mayFreeze(const Pawn& victim, float seconds, const CallInfo& info) {
    if (!realtime().room() || (info.sender && info.sender == victim.view()->player())) return true;
    const bool freezesMates = rules().traits().freezesMates;
    return std::ranges::any_of(world().all<Conduct>(), [&](const Ref<Conduct>& other) {
        const Ref<PlayerScript> shooter = other->get<PlayerScript>();
        return shooter && shooter->view()->player() == info.sender && !shooter->dead &&
               (shooter->team != victim.team || freezesMates) && other->hasFrozen(victim, seconds);
    });
}

// A shot freezes only one victim, and reloading takes time. So an avatar can't freeze more often than this.
bool Conduct::hasFrozen(const Pawn& pawn, float seconds) {
    const double now = steadyTime();
    look();
    line_.hear(now, now - lookedAt_);
    const Ref<Conduct> other = pawn.get<Conduct>();
    const Victim victim = other ? other->asVictim(line_.at(now)) : asVictim(*pawn.view());
    for (int weapon = 0; const WeaponParamsObj* params = InventoryScript::findWeapon(weapon); ++weapon) {
        const Asset<Template> shot = WeaponScript::projectileOf(weapon);
        const Ref<FreezeBullet> ice = shot ? shot->root().get<FreezeBullet>() : nullptr;
        if (!ice || seconds > ice->freezeTime || !hasHeld(weapon, now)) continue;
        if (hasPlace_ && !victim.way.empty()) {
            const ShotReferee referee{way_, victim.way, now, unseen(now), victim.since};
            const bool isSeen =
                referee.objectionToPlace(params->Distance).empty() && objectionToSight(referee, *params, {}, victim).empty();
            if (!isSeen) return false;
        }
        const bool hasClip = !params->clipSize.empty() && !params->reloadTime.empty();
        const float reload =
            hasClip ? std::ranges::min(params->reloadTime) / static_cast<float>(std::ranges::max(params->clipSize)) : 0;
        const double cost = tolerance * (ballistics::shortestInterval(*params, avatar_->characterConf) + reload);
        return freezes_.take(cost, now, line_.at(now));
    }
    return false;
}

// The hit names the hazard itself, or the avatar that owns the hazard.
std::string Conduct::objectionToHazard(const Attack& attack, const Victim& victim, const CallInfo& info,
                                       const Conduct* owner) {
    const double now = steadyTime(), late = owner ? owner->line_.at(now) : delays::longestSilence;
    const HazardReferee referee{victim.way, late, victim.since, reaches};
    std::string objection = "nothing there does that";
    if (attack.weaponType == WeaponType::Grenade) {
        for (const std::shared_ptr<Flight>& flight : flights().of(info.sender ? info.sender->number() : 0, now)) {
            if (!launchersOf(flight->projectile).empty()) continue;
            objection = referee.objectionToBlast(*flight);
            if (objection.empty() && flight->hurts(victim.id, victim.isCovered)) return "";
            objection += "\n  flight: " + flight->way.table(now);
        }
    }
    for (const Ref<NetworkView>& view : world().all<NetworkView>(true)) {
        if (attack.killer < 0 && view->id != idOfKiller(attack.killer)) continue;
        if (const Ref<PlacedDevice> device = view->get<PlacedDevice>(); device && !device->isPlaced()) continue;
        for (Component* component : view->object().components()) {
            const auto* hazard = dynamic_cast<const Hazard*>(component);
            if (!hazard || (view->player() != info.sender && !hazard->isUsedBy(info.sender))) continue;
            const Hazard::Harm harm = hazard->harm();
            if (harm.cause != attack.weaponType) continue;
            objection = referee.objectionToHarm(harm, view->transform().position(), attack.damage);
            if (objection.empty() && takeHarm(view->id, harm.pause, victim.isCovered, late)) return "";
            if (objection.empty()) objection = "it doesn't hurt so often";
            Way hazards;
            hazards.add({now, view->transform().position()});
            objection += "\n  hazard: " + hazards.table(now);
        }
    }
    return objection;
}

// A burst hurts once, and an avatar that sits in something twice, since that passes its own hit on.
bool Conduct::takeHarm(int hazard, float pause, bool isCovered, double late) {
    constexpr double forgotten = 30;    // seconds; later, another object may have the same id
    const double now = steadyTime();
    if (pause > 0) return harms_.try_emplace(hazard, 2 + pause).first->second.take(tolerance * pause, now, late);
    Bursts& bursts = bursts_[hazard];
    if (now - std::exchange(bursts.last, now) > forgotten) bursts.count = 0;
    return ++bursts.count <= (isCovered ? 2 : 1);
}

}
