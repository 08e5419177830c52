#include "game/player/Conduct.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/referee/Hazard.h"
#include "game/rules/spawnPlaces.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/BulletExplosiveScript.h"
#include "game/weapons/FreezeBullet.h"
#include "game/weapons/PlacedDevice.h"
#include "game/weapons/WeaponScript.h"
#include "game/weapons/attacks.h"
#include "game/weapons/ballistics.h"
#include "game/world/MapTrigger.h"
#include "game/world/WireScript.h"
#include "game/world/WorldHolderScript.h"
#include "game/world/bottom.h"

#include <algorithm>
#include <array>

namespace tess {

namespace {

constexpr int rockets = 2;            // BulletsType
constexpr double remembered = 8;      // seconds; no connection stalls longer without being lost
constexpr float fastest = 15;         // metres a second, over ground
constexpr double tolerance = 0.85;    // share of the normal time that an action must take at least
constexpr float slack = 6;            // metres between a copy and the real avatar
constexpr float strideOfPeople = 1.5f, strideOfMonsters = 2.5f;    // metres between a copy and its model in a sprint
constexpr const char* behindAWall = "there is a wall between them";

// Only cubes are walls here, since doors and the like may have moved since the shot.
bool isFree(Vector3 from, Vector3 to) {
    return !physics::raycast(from, to - from, glm::distance(from, to), layerBit(GameLayer::World));
}

// The place and eight others around it that can be reached in a straight line.
std::vector<Vector3> placesAround(Vector3 place, float radius) {
    std::vector<Vector3> places{place};
    for (int i = 0; i < 8; ++i) {
        const Vector3 step = rotationAbout(up, static_cast<float>(i) * 45) * forward * radius;
        if (isFree(place + up, place + up + step)) places.push_back(place + step);
    }
    return places;
}

// Explosive bullets also hurt victims that stand behind a corner.
bool fliesStraight(int weapon) {
    const Asset<Template> shot = WeaponScript::projectileOf(weapon);
    return shot && shot->root().get<BulletScript>() && !shot->root().get<BulletExplosiveScript>();
}

float overGround(Vector3 way) { return glm::length(Vector2(way.x, way.z)); }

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

void Conduct::describe(Describe<Conduct>& conduct) { conduct.remote("_HoldsWeapon", &Conduct::_HoldsWeapon); }

void Conduct::created() {
    madeAt_ = recordAt_ = steadyTime();
    if (const Ref<NetworkView> view = get<NetworkView>()) way_ = std::exchange(waysBefore()[view->id], {});
}

void Conduct::destroyed() {
    const double now = steadyTime();
    std::erase_if(waysBefore(),
                  [&](const auto& entry) { return entry.second.empty() || entry.second.back().time + remembered < now; });
    if (const Ref<NetworkView> view = get<NetworkView>()) waysBefore()[view->id] = std::move(way_);
}

// A lost connection removes all avatars, and after the reconnect others still hit them where they were.
std::map<int, std::deque<Conduct::Step>>& Conduct::waysBefore() {
    static std::map<int, std::deque<Step>> ways;
    return ways;
}

void Conduct::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) return;
    line_.hear(recordAt_ = steadyTime());
    if (!toldAt_) toldAt_ = recordAt_;
}

void Conduct::update() {
    look();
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
    if (place.y > hiddenBelow) follow(place, now);
    wasDead_ = avatar_->dead;
}

// Movement

// The new avatar of a returning player begins anywhere, and its first records tell the true place.
bool Conduct::isArriving(double now) const {
    constexpr double arrival = 2;
    return !hasPlace_ || now < (toldAt_ ? toldAt_ + arrival : madeAt_ + remembered);
}

void Conduct::follow(Vector3 place, double now) {
    constexpr double pause = 0.2;
    while (!way_.empty() && now - way_.front().time > remembered) way_.pop_front();
    const bool isBorn = isNewLife();
    if (isArriving(now) || isBorn || avatar_->isSeated || isTriggered(counted_.place, place)) counted_ = {now, place};
    if (!avatar_->dead) countWay(place, now);
    hasPlace_ = true;
    if (way_.size() > 1 && way_.back().time - way_[way_.size() - 2].time < pause)
        way_.back() = {now, place};
    else
        way_.push_back({now, place});
}

// A copy runs ahead of its avatar's records and is put back again, so its steps are longer than its way.
void Conduct::countWay(Vector3 place, double now) {
    constexpr double pause = 0.5;
    const float way = overGround(place - counted_.place);
    if (now - counted_.time < pause && way < slack) return;
    legs_.spend(way / fastest, now, line_.at(now));
    counted_ = {now, place};
}

// In game types with fixed spawn places, a new life must begin after a death and at a place of the avatar's side.
bool Conduct::isNewLife() {
    if (std::exchange(bornAt_, avatar_->spawnTime) == avatar_->spawnTime) return false;
    if (!rules().traits().hasFixedSpawns) return true;
    const std::vector<Vector3> places = allSpawnPlaces();
    return wasDead_ &&
           std::ranges::any_of(places, [&](Vector3 each) { return glm::distance(each, avatar_->correctPlayerPos) < slack; });
}

bool Conduct::isTriggered(Vector3 from, Vector3 to) const {
    if (glm::distance(from, to) < slack) return false;
    return std::ranges::any_of(world().all<MapTrigger>(), [&](const Ref<MapTrigger>& trigger) {
        return trigger->triggerType == TriggerType::teleport &&
               std::ranges::any_of(trigger->wires, [&](const Ref<WireScript>& wire) {
                   return wire && glm::distance(Vector3(wire->targetCube), to) < slack;
               });
    });
}

bool PlayerScript::hasJumped() {
    const Ref<Conduct> conduct = get<Conduct>();
    return conduct && conduct->hasJumped();
}

float PlayerScript::distanceFrom(Vector3 place) {
    const Ref<Conduct> conduct = get<Conduct>();
    return conduct ? conduct->distanceFrom(place) : Pawn::distanceFrom(place);
}

// Calls can overtake the records of the avatar's way on a slow link.
float Conduct::distanceFrom(Vector3 place) {
    constexpr float sprint = 8;    // metres a second
    look();
    const double now = steadyTime(), unseen = std::min(std::max(line_.at(now), now - recordAt_), remembered);
    return isArriving(now) ? 0 : std::max(0.f, distanceTo(place) - sprint * static_cast<float>(unseen));
}

bool Conduct::hasJumped() {
    look();
    const double now = steadyTime();
    return realtime().room() && !avatar_->runsHere() && legs_.isInDebt(now, line_.at(now));
}

bool Conduct::hasStayed(Vector3 place, float reach, double seconds) {
    if (hasJumped()) return false;
    const double since = steadyTime() - seconds;
    const auto isAway = [&](const Step& step) { return step.time > since && glm::distance(step.place, place) > reach; };
    return !way_.empty() && way_.front().time <= since && std::ranges::none_of(way_, isAway);
}

float Conduct::distanceTo(Vector3 place) const {
    if (!hasPlace_) return 0;    // the avatar may be anywhere
    float nearest = glm::distance(avatar_->transform().position(), place);
    for (const Step& step : way_) nearest = std::min(nearest, glm::distance(step.place, place));
    return nearest;
}

// Weapon

// Tells the other clients the weapon before its first hit, since the avatar's stream may arrive later or lose a record.
void Conduct::tellWeapon() {
    if (!avatar_ || !avatar_->runsHere() || !realtime().room()) return;
    if (std::exchange(weapon_, avatar_->currentWeapon) != weapon_)
        avatar_->view()->call("_HoldsWeapon", To::others, avatar_->currentWeapon);
}

void Conduct::_HoldsWeapon(int weapon, const CallInfo&) {
    look();
    weapon_ = weapon;
    look();
}

// Some projectiles still fly when the avatar holds another weapon. A new copy may not know the avatar's weapon yet.
bool Conduct::hasHeld(int weapon, double now) const {
    constexpr double moment = 1, longestFlight = 15;
    const bool isUnknown = heldUntil_.empty() || heldUntil_.rbegin()->first < 0;
    if (isUnknown && now < madeAt_ + remembered) return true;
    // A client that has just come back knows only an old weapon until the first record.
    if (avatar_->view()->wasHereFirst() && isArriving(now)) return true;
    const auto held = heldUntil_.find(weapon);
    const WeaponParamsObj* params = InventoryScript::findWeapon(weapon);
    return params && held != heldUntil_.end() &&
           now - held->second < (params->BulletsType == rockets ? longestFlight : moment);
}

// Hits

bool Conduct::canBe(const Attack& attack, const CallInfo& info) {
    const std::string objection = objectionTo(attack, info);
    if (!objection.empty() && avatar_->isPlayedHere()) complain(avatar_->onlineId, attack, objection);
    return objection.empty();
}

bool Conduct::canBe(const Pawn& monster, const Attack& attack, const CallInfo& info) {
    const Ref<PlayerScript> killer = PlayerScript::FromId(attack.killer);
    const Ref<Conduct> conduct = killer ? killer->get<Conduct>() : nullptr;
    if (!conduct || attack.weaponType < 0 || !realtime().room() || (info.sender && info.sender->isLocal())) return true;
    const Vector3 place = monster.transform().position();
    std::string objection = conduct->objectionToShot(attack.weaponType, monster.view()->id,
                                                     [place](Vector3 from) { return glm::distance(place, from); });
    if (objection.empty() && fliesStraight(attack.weaponType) &&
        !conduct->hasFreeLineTo(monster.view()->id, placesAround(place, strideOfMonsters)))
        objection = behindAWall;
    if (!objection.empty()) conduct->complain(monster.view()->id, attack, objection);
    return objection.empty();
}

void Conduct::complain(int victim, const Attack& attack, const std::string& objection) {
    ++refused_;
    if (!lines_.take(1, steadyTime())) return;
    logWarning(std::to_string(std::exchange(refused_, 0)) + " hits are refused, on " + std::to_string(victim) + " by " +
               std::to_string(attack.killer) + " with " + std::to_string(attack.weaponType) + ": " + objection);
}

std::string Conduct::objectionTo(const Attack& attack, const CallInfo& info) {
    look();
    if (!avatar_ || !realtime().room() || info.sender == avatar_->view()->player()) return "";
    const Ref<PlayerScript> killer = PlayerScript::FromId(attack.killer);
    if (attack.weaponType < 0 || !killer) return objectionToHazard(attack, info);
    const Ref<Conduct> other = killer->get<Conduct>();
    if (!other) return "";
    const std::string objection =
        other->objectionToShot(attack.weaponType, avatar_->onlineId, [this](Vector3 from) { return distanceTo(from); });
    // After a cut, others see the avatar for a while where it was before.
    const double here = steadyTime() - madeAt_;
    const bool isBack = here < remembered && avatar_->view()->age() > here + 1;
    if (!objection.empty() || !fliesStraight(attack.weaponType) || !hasPlace_ || isBack) return objection;
    if (other->hasFreeLineTo(avatar_->onlineId, placesSeen())) return "";
    // On bad lines, a few honest hits seem to go through a wall. So one counts in half a minute, unless it would kill.
    const bool isSpared = attack.damage < avatar_->health && other->doubtful_.take(1, steadyTime());
    return isSpared ? "" : behindAWall;
}

// Other clients show an avatar where it was a moment ago, or where it would be if it had gone on.
std::vector<Vector3> Conduct::placesSeen() const {
    constexpr double usual = 2;    // seconds on a bad line, there and back
    constexpr size_t most = 6;
    const double since = steadyTime() - usual;
    std::vector<Vector3> seen;
    for (const Step& step : way_) {
        if (step.time >= since) seen.push_back(step.place);
    }
    std::vector<Vector3> places = placesAround(way_.back().place, strideOfPeople);
    const size_t pause = seen.size() / most + 1;
    for (size_t i = 0; i < seen.size(); i += pause) places.push_back(seen[i]);
    return places;
}

// A shooter with a stalled line aims at copies that have run on, so its hits can't be judged.
bool Conduct::hasFreeLineTo(int victim, const std::vector<Vector3>& places) {
    constexpr float moment = 0.1f;    // seconds for which an answer holds
    constexpr double usual = 0.6;     // seconds between two records
    constexpr float eyes = 1.6f, knees = 0.4f, chest = 1.1f;
    const double now = steadyTime();
    View& view = views_[victim];
    if (!hasPlace_ || line_.at(now) > usual || (!toldAt_ && isArriving(now))) return true;
    if (gameTime() < view.until) return view.isFree;
    const std::vector<Vector3> own = placesSeen();
    const auto sees = [&](Vector3 from) {
        return std::ranges::any_of(places, [&](Vector3 place) {
            return std::ranges::any_of(std::array{eyes, chest, knees},
                                       [&](float height) { return isFree(from + up * eyes, place + up * height); });
        });
    };
    view = {gameTime() + moment, std::ranges::any_of(own, sees)};
    return view.isFree;
}

// Called for the killer. Returns the reason why it can't have hit this victim, or an empty text.
std::string Conduct::objectionToShot(int weapon, int victim, const std::function<float(Vector3)>& distanceTo) {
    constexpr double jitter = 0.7, flights = 3;    // seconds; several shells can explode together
    const double now = steadyTime();
    look();
    line_.hear(now);
    const PlayerScript& shooter = *avatar_;
    const WeaponParamsObj* known = InventoryScript::findWeapon(weapon);
    if (!known || !hasHeld(weapon, now)) return "it holds " + std::to_string(shooter.currentWeapon);
    if (hasJumped()) return "it has just jumped across the map";
    const WeaponParamsObj& params = *known;
    const double late = line_.at(now), unseen = std::max(late, now - recordAt_);
    const float reach = params.Distance + shooter.characterConf.AoeRadius + slack +
                        fastest * static_cast<float>(std::min(unseen, remembered));
    if (!hasPlace_ && now > madeAt_ + remembered) return "nobody knows its place";
    const float distance = hasPlace_ ? distanceTo(way_.back().place) : 0;
    if (distance > reach)
        return formatText("it is {0} m away and reaches {1} m", roundedToInt(distance), roundedToInt(reach));
    const int hits = params.weaponGroup == WeaponGroup::shotgun ? ballistics::pellets : 1;
    const bool isShell = params.BulletsType == rockets;
    Pace& pace = hits_.try_emplace({victim, isShell}, isShell ? flights : jitter).first->second;
    if (pace.isInDebt(now, late)) return "no weapon fires so fast";
    pace.spend(tolerance * ballistics::shortestInterval(params, shooter.characterConf) / hits, now, late);
    return "";
}

bool Conduct::mayFreeze(const Pawn& victim, float seconds, const CallInfo& info) {
    if (!realtime().room() || (info.sender && info.sender == victim.view()->player())) return true;
    const bool freezesMates = rules().traits().freezesMates;
    return std::ranges::any_of(world().all<Conduct>(), [&](const Ref<Conduct>& other) {
        const Ref<PlayerScript> shooter = other->get<PlayerScript>();
        return shooter && shooter->view()->player() == info.sender && !shooter->dead &&
               (shooter->team != victim.team || freezesMates) && other->hasFrozen(seconds);
    });
}

// A shot freezes only one victim, and reloading takes time. So an avatar can't freeze more often than this.
bool Conduct::hasFrozen(float seconds) {
    const double now = steadyTime();
    look();
    line_.hear(now);
    for (int weapon = 0; const WeaponParamsObj* params = InventoryScript::findWeapon(weapon); ++weapon) {
        const Asset<Template> shot = WeaponScript::projectileOf(weapon);
        const Ref<FreezeBullet> ice = shot ? shot->root().get<FreezeBullet>() : nullptr;
        if (!ice || seconds > ice->freezeTime || !hasHeld(weapon, now)) continue;
        const bool hasClip = !params->clipSize.empty() && !params->reloadTime.empty();
        const float reload =
            hasClip ? std::ranges::min(params->reloadTime) / static_cast<float>(std::ranges::max(params->clipSize)) : 0;
        const double cost = tolerance * (ballistics::shortestInterval(*params, avatar_->characterConf) + reload);
        return freezes_.take(cost, now, line_.at(now));
    }
    return false;
}

// The hit names the hazard itself, or the avatar that owns the hazard.
std::string Conduct::objectionToHazard(const Attack& attack, const CallInfo& info) {
    const Ref<PlayerScript> sender = PlayerScript::OfPlayer(info.sender);
    const Ref<Conduct> other = sender ? sender->get<Conduct>() : nullptr;
    const double late = other ? other->line_.at(steadyTime()) : remembered;
    if (other && other->hasJumped()) return "its owner has just jumped across the map";
    std::string objection = "nothing there does that";
    for (const Ref<NetworkView>& view : world().all<NetworkView>(true)) {
        if (attack.killer < 0 && view->id != idOfKiller(attack.killer)) continue;
        if (const Ref<PlacedDevice> device = view->get<PlacedDevice>(); device && !device->isPlaced()) continue;
        for (Component* component : view->object().components()) {
            const auto* hazard = dynamic_cast<const Hazard*>(component);
            if (!hazard || (view->player() != info.sender && !hazard->isUsedBy(info.sender))) continue;
            const Hazard::Harm harm = hazard->harm();
            if (harm.cause != attack.weaponType) continue;
            objection = objectionToHarm(*view, harm, attack.damage, late);
            if (objection.empty()) return "";
        }
    }
    return objection;
}

std::string Conduct::objectionToHarm(const NetworkView& source, const Hazard::Harm& harm, int damage, double late) {
    constexpr float jitter = 0.7f;      // seconds by which the parts of a flight come closer together on a bad line
    constexpr int mostBursts = 2;       // for a hidden avatar, since its hiding place passes hits on
    constexpr double forgotten = 30;    // seconds; later, another object may have the same id
    const double now = steadyTime();
    if (harm.early > late + jitter) return "it hasn't burst yet";
    // Copies of monsters are shown where those were a moment ago, or before a stall.
    constexpr float sprint = 8;    // metres a second
    constexpr double moment = 1;
    const float unseenWay = source.get<Pawn>() ? sprint * static_cast<float>(std::max(late, moment)) : 0;
    if (damage > harm.damage + 1 || distanceTo(source.transform().position()) > harm.reach + slack + unseenWay)
        return "it is out of reach, or doesn't hurt so much";
    if (harm.pause > 0) {
        Pace& pace = harms_.try_emplace(source.id, 2 + harm.pause).first->second;
        if (pace.take(tolerance * harm.pause, now, late)) return "";
    } else {
        Bursts& bursts = bursts_[source.id];
        if (now - std::exchange(bursts.last, now) > forgotten) bursts.count = 0;
        if (++bursts.count <= mostBursts) return "";
    }
    return "it doesn't hurt so often";
}

}
