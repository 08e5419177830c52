#include "game/vehicles/TransportScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/net/Connection.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "engine/ui/events.h"
#include "game/core/ClientRoot.h"
#include "game/core/GameLayer.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/Conduct.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/player/Whereabouts.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/removed.h"
#include "game/server/InventoryScript.h"
#include "game/vehicles/ChaseCamera.h"
#include "game/vehicles/Rider.h"
#include "game/weapons/attacks.h"
#include "game/weapons/ballistics.h"
#include "game/world/WorldHolderScript.h"
#include "game/world/bottom.h"

#include <algorithm>
#include <limits>
#include <map>

namespace tess {

namespace {

constexpr float sendPeriod = 0.25f, tellPeriod = 2;
constexpr float never = -100, notYet = std::numeric_limits<float>::infinity();
constexpr float reach = 8;    // metres: the farthest avatar that gets a seat; on a slow line the vehicle has moved on

// killer > 0: an avatar's network id; < 0: a monster's or device's. Its client must be the sender.
bool isRunBy(int killer, const Ref<NetworkPlayer>& sender) {
    if (!realtime().room()) return true;
    const Ref<NetworkView> source = realtime().view(idOfKiller(killer));
    const Ref<Pawn> pawn = source ? source->get<Pawn>() : nullptr;
    return sender && pawn && source->player() == sender && (killer > 0) == bool(pawn.as<ArmedPawn>());
}

// A reconnect brings vehicles back where they were made, and not where they were last.
struct LastSeen {
    Vector3 position;
    Quaternion rotation;
    int transportId, ownPlace;
};

template<class T>
T at(const List<T>& list, int place) {
    return place >= 0 && static_cast<size_t>(place) < list.size() ? list[place] : T();
}

}

void TransportScript::describe(Describe<TransportScript>& vehicle) {
    vehicle.field("maxDrivers", &TransportScript::maxDrivers)
        .field("driverTransform", &TransportScript::driverTransform)
        .field("driverExitVector", &TransportScript::driverExitVector)
        .field("driverCameraTransform", &TransportScript::driverCameraTransform)
        .field("initMaxHealth", &TransportScript::initMaxHealth)
        .field("pointsForKillMe", &TransportScript::pointsForKillMe)
        .field("defenceRate", &TransportScript::defenceRate)
        .field("ragDoll", &TransportScript::ragDoll)
        .field("health", &TransportScript::health)
        .field("isDead", &TransportScript::isDead)
        .field("driversGO", &TransportScript::driversGO)
        .method("TryToDrive", &TransportScript::TryToDrive)
        .method("TryChangePlace", &TransportScript::TryChangePlace)
        .method("ExitDrive", &TransportScript::ExitDrive)
        .method("ApplyDamage", &TransportScript::ApplyDamage)
        .method("ApplyFlash", &TransportScript::ApplyFlash)
        .method("SetRespawnNum", &TransportScript::SetRespawnNum)
        .method("TransportNetSend", &TransportScript::TransportNetSend)
        .method("repeatParams", &TransportScript::repeatParams)
        .remote("_TryToDrive", &TransportScript::_TryToDrive, From::anyone)
        .remote("_GetInTransport", &TransportScript::_GetInTransport)
        .remote("_SendNoPlaceToDrive", &TransportScript::_SendNoPlaceToDrive)
        .remote("_TryChangePlace", &TransportScript::_TryChangePlace, From::anyone)
        .remote("_ChangePlace", &TransportScript::_ChangePlace)
        .remote("_ExitDrive", &TransportScript::_ExitDrive, From::anyone)
        .remote("_SendMeParams", &TransportScript::_SendMeParams, From::anyone)
        .remote("_HereAreMyParams", &TransportScript::_HereAreMyParams)
        .remote("_ApplyDamage", &TransportScript::_ApplyDamage, From::anyone)
        .remote("_Die", &TransportScript::_Die);
}

NetworkView& TransportScript::view() const { return *get<NetworkView>(); }

// Beginning and end

void TransportScript::created() {
    driversGO.resize(static_cast<size_t>(maxDrivers));
    aboardAt_.resize(driversGO.size());
    health = maxHealth = initMaxHealth;
    engine_ = get<AudioSource>();
    object().add<Whereabouts>();
    if (const auto before = removed<LastSeen>().extract(view().id)) {
        transform().setPose(before.mapped().position, before.mapped().rotation);
        transportId = before.mapped().transportId;
        ownPlace_ = before.mapped().ownPlace;
        wasAway_ = true;
    }
}

void TransportScript::start() {
    learn();
    invokeRepeating("TransportNetSend", sendPeriod, sendPeriod);
    invokeRepeating("repeatParams", tellPeriod, tellPeriod);
}

void TransportScript::destroyed() {
    if (!isDead) removed<LastSeen>()[view().id] = {transform().position(), transform().rotation(), transportId, ownPlace_};
    ExitAll();
}

void TransportScript::learn() {
    isLearning_ = !view().isMine();
    movedMeanwhile_.clear();
    if (isLearning_) view().call("_SendMeParams", view().player());
}

void TransportScript::_SendMeParams(const CallInfo& info) {
    if (!view().isMine() || !info.sender) return;
    tellParams(info.sender);
    TransportNetSend();
    if (isDead) view().call("_Die", info.sender, 0, 0);
}

// Each client judges by itself who can have got in, and a bad line can make it err. So the master goes on telling the seats.
void TransportScript::repeatParams() {
    if (view().isMine() && realtime().room() && !isDead) tellParams(To::others);
}

void TransportScript::tellParams(const CallTarget& target) {
    endOldRides();
    std::vector<int> drivers;
    for (const Ref<PlayerScript>& driver : driversGO) drivers.push_back(driver ? driver->onlineId : 0);
    view().call("_HereAreMyParams", target, transportId, 0, static_cast<float>(health), drivers);
}

void TransportScript::_HereAreMyParams(int place, int, float nowHealth, const std::vector<int>& drivers, const CallInfo&) {
    if (view().isMine()) return;
    if (isLearning_) {
        if (!(nowHealth >= 0 && nowHealth <= static_cast<float>(maxHealth)))
            throw std::invalid_argument("an impossible health");
        transportId = place;
        tellPlace(notYet);
        health = static_cast<int>(nowHealth);
    }
    const bool isAnswer = std::exchange(isLearning_, false), isRepeated = std::exchange(toldDrivers_, drivers) == drivers;
    if (!isAnswer && !isRepeated) return;    // the master may not have heard yet who has just got out
    const int seats = static_cast<int>(std::min(drivers.size(), driversGO.size()));
    auto driver = [&](int seat) { return PlayerScript::FromId(drivers[static_cast<size_t>(seat)]); };
    // The answer may be older than the calls about seats that have arrived since this client asked.
    auto isOlder = [&](const PlayerScript& rider) { return isAnswer && movedMeanwhile_.contains(rider.onlineId); };
    for (int seat = 0; seat < seats; ++seat) {
        const Ref<PlayerScript> rider = driversGO[seat];
        if (rider && rider != driver(seat) && !isOlder(*rider)) leave(seat);
    }
    for (int seat = 0; seat < seats; ++seat) {
        const Ref<PlayerScript> who = driver(seat);
        if (!who || who == driversGO[seat] || isOlder(*who)) continue;
        // A client that has just come doesn't know where the others are.
        if ((isAnswer && !who->isOwn()) || mayBoard(*who)) sit(who, seat);
    }
}

// The place waits for the end of its vehicle before it creates the next one.
void TransportScript::tellPlace(float end) const {
    const bool isKnown = Tess::WHS && transportId >= 0 && transportId < std::ssize(Tess::WHS->transportLastDieTime);
    if (isKnown) Tess::WHS->transportLastDieTime[transportId] = end;
}

// A new vehicle goes again when another one stands in its place or has come from there. It takes the place of a wreck.
void TransportScript::SetRespawnNum(int place) {
    constexpr float length = 3.8f;    // metres that a vehicle needs
    for (const Ref<TransportScript>& other : world().all<TransportScript>()) {
        if (other == *this) continue;
        // The last master left before he could tell this client where the other vehicle belongs.
        if (other->view().isMine() && &other->type() == &type() && other->transportId < 0) other->transportId = place;
        const bool isInTheWay = glm::distance(other->transform().position(), transform().position()) < length;
        if (!other->isDead && (isInTheWay || other->transportId == place)) {
            other->tellPlace(notYet);
            return realtime().destroy(object());
        }
        if (other->isDead && (isInTheWay || other->transportId == place)) realtime().destroy(other->object());
    }
    transportId = place;
    tellPlace(notYet);
}

// A frame

void TransportScript::update() {
    if (view().isMine() && transform().position().y < bottomOfTheWorld) {
        if (isDead) return realtime().destroy(object());
        Die(0);
    }
    if (wreckedBy_ && wreckedBy_ != view().player()) wreckedBy_ = {};
    if (wreckedBy_ && Tess::BCS) Tess::BCS->object().send("VehicleIsWrecked");
    const bool isAway = Tess::BCS && Tess::BCS->isReconnecting;
    if (std::exchange(wasAway_, isAway) && !isAway) comeBack();
    freeSeats();
    const int place = placeOf(Tess::BCS ? Tess::BCS->ps : nullptr);
    if (!isAway) ownPlace_ = place;
    if (place >= 0) {
        TransportDrive(place);
        listen();
    }
    TransportUpdate(place);
}

// A rider comes back where he sat, and without a seat he couldn't move there. He sits down before the master answers, since until then
// he would fire the weapon in his hand. Somebody else may have got his seat during the reconnect.
void TransportScript::comeBack() {
    const Ref<PlayerScript> own = Tess::BCS->ps;
    if (ownPlace_ >= 0 && own && glm::distance(own->transform().position(), transform().position()) < reach) {
        TryToDrive(own->onlineId);
        if (!own->isSeated) sit(own, ownPlace_);    // the new master has answered himself already
    }
    learn();
}

void TransportScript::lateUpdate() {
    for (int place = 0; place < maxDrivers; ++place) {
        const Ref<Object> seat = at(driverTransform, place);
        if (driversGO[place] && seat)
            driversGO[place]->transform().setPose(seat->transform().position(), seat->transform().rotation());
    }
    if (const int place = placeOf(Tess::BCS ? Tess::BCS->ps : nullptr); place >= 0) TransportLateUpdate(place);
}

void TransportScript::TransportLateUpdate(int place) {
    const Ref<Object> anchor = at(driverCameraTransform, place);
    if (!anchor) return;
    const PlayerScript& avatar = *driversGO[place];
    if (Ref<ChaseCamera> chase = anchor->get<ChaseCamera>()) chase->look(avatar.rotationX, avatar.rotationY);
    avatar.cameraComp->transform().setPose(anchor->transform().position(), anchor->transform().rotation());
}

void TransportScript::listen() {
    if (Tess::OH && Tess::OH->isMenu()) return;
    const Ref<PlayerScript> own = Tess::BCS->ps;
    tellBattle(&BattleListener::mayDo, Localize::press_to_end_drive, "F");
    constexpr Key placeKeys[] = {Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4};
    for (int place = 0; place < 4; ++place) {
        if (input::pressed(placeKeys[place]) && !ui::isTyping()) TryChangePlace(placeOf(own), place);
    }
    if (TessInput::GetKeyDown(Key::F) && !own->get<Rider>()->hasJustMoved()) ExitDrive(own->onlineId);
}

// The driver's client moves the vehicle, and the master's while nobody drives.
bool TransportScript::isMovedHere() const { return driversGO[0] ? driversGO[0]->isPlayedHere() : view().isMine(); }

bool TransportScript::isMovedBy(const Ref<NetworkPlayer>& player) const {
    return player == (driversGO[0] ? driversGO[0]->view()->player() : view().player());
}

// A slow line brings a driver's last calls after he has left his seat. A client that has just come doesn't know yet who sits here.
bool TransportScript::wasDrivenBy(const Ref<NetworkPlayer>& player, float longest) const {
    const Ref<PlayerScript> avatar = PlayerScript::OfPlayer(player);
    if (!avatar) return false;
    if (localDriver() == avatar) return true;
    if ((wasAway_ || isLearning_) && wasNear(*avatar, transform().position(), reach)) return true;
    const auto known = droveUntil_.find(player->number());
    return known != droveUntil_.end() && gameTime() < known->second + longest + avatar->lateness();
}

void TransportScript::TransportNetSend() {
    if (isMovedHere() && realtime().room()) NetSender();
}

// Seats

Ref<PlayerScript> TransportScript::driverOf(int place) const { return at(driversGO, place); }

int TransportScript::placeOf(const Ref<PlayerScript>& avatar) const {
    const auto found = std::ranges::find(driversGO, avatar);
    return avatar && found != driversGO.end() ? static_cast<int>(found - driversGO.begin()) : -1;
}

int TransportScript::freePlace() const {
    const auto free = std::ranges::find_if(driversGO, [](const Ref<PlayerScript>& driver) { return !driver; });
    return free != driversGO.end() ? static_cast<int>(free - driversGO.begin()) : -1;
}

void TransportScript::sit(const Ref<PlayerScript>& avatar, int place) {
    const Ref<Rider> rider = avatar->get<Rider>();
    const int before = placeOf(avatar);
    const bool isInAnother = avatar->isSeated && before < 0;
    if (!rider || avatar->dead || driversGO[place] || isDead || isInAnother) return;
    if (before >= 0) {
        driversGO[before] = {};
    } else {
        rider->sitDown();
    }
    driversGO[place] = avatar;
    aboardAt_[place] = gameTime();
    playEngine();
}

void TransportScript::leave(int place) {
    const Ref<PlayerScript> avatar = std::exchange(driversGO[place], {});
    playEngine();
    if (!avatar) return;
    if (const Ref<NetworkPlayer> player = avatar->player(); player && place == 0) droveUntil_[player->number()] = gameTime();
    // An avatar who gets out on a side that lies inside a rock would be stuck there.
    constexpr float chest = 1;    // metres
    const Vector3 middle = transform().position(), seat = avatar->transform().position();
    if (physics::raycast(middle + up * chest, seat - middle, glm::distance(seat, middle), GameLayerMask::solid))
        avatar->transform().setPosition(middle);
    avatar->object().send("ExitTransport", at(driverExitVector, place));
}

// Deaths and respawns arrive in the same order everywhere, so all clients free the same seats. A request for a seat can follow them in
// the same frame, so requests look at once, too.
void TransportScript::endOldRides() {
    for (int place = 0; place < maxDrivers; ++place) {
        const Ref<PlayerScript> driver = driversGO[place];
        const Ref<Rider> rider = driver ? driver->get<Rider>() : nullptr;
        if (!rider || !rider->isInOldLife()) continue;
        // A player who comes back into the room begins a new life for the others, but he still sits here.
        const bool isBack = !driver->dead && glm::distance(driver->transform().position(), transform().position()) < reach;
        isBack ? rider->sitDown() : leave(place);
    }
}

void TransportScript::freeSeats() {
    endOldRides();
    for (int place = 0; place < maxDrivers; ++place) {
        const Ref<PlayerScript> driver = driversGO[place];
        if (!driver) continue;
        if (driver->presence() == Presence::lost || isAboard(*driver)) aboardAt_[place] = gameTime();
        const bool isElsewhere = gameTime() > aboardAt_[place] + delays::longestStall;
        if (isElsewhere) {
            stray_ = driver->onlineId;
            leave(place);
        } else if (view().isMine() && driver->silence() > delays::longestSilence) {
            ExitDrive(driver->onlineId);    // the master decides, because clients notice a silent player at different times
        }
    }
    if (!driversGO[0]) playEngine();    // a driver who left the room sends no call
}

// The rider's own client tells a place on the way of the vehicle. A changed one could walk away while others still see it in its seat,
// where they can't hit it.
bool TransportScript::isAboard(const PlayerScript& rider) const {
    const Ref<Whereabouts> known = get<Whereabouts>();
    const std::vector<Vector3> lastSecond = known->way.places(steadyTime() - 1);
    if (rider.runsHere() || lastSecond.empty()) return true;
    const float pace = glm::distance(lastSecond.front(), transform().position());
    return known->way.distanceTo(rider.correctPlayerPos, steadyTime() - delays::longestStall) < reach + pace;
}

void TransportScript::ExitAll() {
    for (int place = 0; place < maxDrivers; ++place) leave(place);
}

void TransportScript::playEngine() {
    if (!engine_ || engine_->isPlaying() == static_cast<bool>(driversGO[0])) return;
    if (driversGO[0])
        engine_->play();
    else
        engine_->stop();
}

void TransportScript::TryToDrive(int playerId) {
    const Ref<PlayerScript> avatar = PlayerScript::FromId(playerId);
    const Ref<Rider> rider = avatar ? avatar->get<Rider>() : nullptr;
    if (!rider || rider->hasJustMoved()) return;
    askedAt_ = gameTime();
    view().call("_TryToDrive", To::master, playerId);
}

void TransportScript::_TryToDrive(int playerId, const CallInfo& info) {
    endOldRides();
    const Ref<PlayerScript> avatar = PlayerScript::FromId(playerId);
    if (!view().isMine() || isDead || !avatar || avatar->dead || avatar->isSeated) return;
    if (realtime().room() && avatar->view()->player() != info.sender) return;
    if (avatar->distanceFrom(transform().position()) > reach) return;
    if (const int place = freePlace(); place >= 0)
        view().call("_GetInTransport", To::all, playerId, place);
    else
        SendNoPlaceToDrive(playerId);
}

void TransportScript::_GetInTransport(int playerId, int place, const CallInfo&) {
    endOldRides();
    const Ref<PlayerScript> avatar = PlayerScript::FromId(playerId);
    if (!avatar || place < 0 || place >= maxDrivers || !mayBoard(*avatar)) return;
    if (isLearning_) movedMeanwhile_.insert(playerId);
    sit(avatar, place);
}

// A changed master could put anybody into a vehicle. The player's own client knows whether he has asked for a seat.
bool TransportScript::mayBoard(const PlayerScript& avatar) const {
    if (!realtime().room()) return true;
    if (!avatar.isOwn())
        return wasNear(avatar, transform().position(), reach) && (avatar.onlineId != stray_ || isAboard(avatar));
    const bool hasAsked = gameTime() < askedAt_ + delays::longestStall;
    if (!hasAsked) view().call("_ExitDrive", To::others, avatar.onlineId);
    return hasAsked;
}

void TransportScript::SendNoPlaceToDrive(int playerId) { view().call("_SendNoPlaceToDrive", To::all, playerId); }

void TransportScript::_SendNoPlaceToDrive(int playerId, const CallInfo&) {
    constexpr float shownFor = 3;    // seconds
    if (Tess::BCS && Tess::BCS->playerId() == playerId)
        tellBattle(&BattleListener::messageOf, BattleListener::red, Localize::no_place_to_drive, shownFor);
}

void TransportScript::TryChangePlace(int oldPlace, int newPlace) {
    view().call("_TryChangePlace", To::master, oldPlace, newPlace);
}

void TransportScript::_TryChangePlace(int oldPlace, int newPlace, const CallInfo& info) {
    const Ref<PlayerScript> avatar = driverOf(oldPlace);
    if (!view().isMine() || !avatar || (realtime().room() && avatar->view()->player() != info.sender)) return;
    if (newPlace >= 0 && newPlace < maxDrivers && !driversGO[newPlace])
        view().call("_ChangePlace", To::all, oldPlace, newPlace, avatar->onlineId);
    else
        SendNoPlaceToDrive(avatar->onlineId);
}

// The avatar may have left its old seat before this call arrived.
void TransportScript::_ChangePlace(int oldPlace, int newPlace, int playerId, const CallInfo&) {
    const Ref<PlayerScript> avatar = driverOf(oldPlace);
    if (avatar && avatar->onlineId == playerId && newPlace >= 0 && newPlace < maxDrivers) sit(avatar, newPlace);
}

void TransportScript::ExitDrive(int playerId) {
    if (Tess::BCS && playerId == Tess::BCS->playerId()) askedAt_ = never;
    view().call("_ExitDrive", To::all, playerId);
}

void TransportScript::_ExitDrive(int playerId, const CallInfo& info) {
    const Ref<PlayerScript> avatar = PlayerScript::FromId(playerId);
    if (!avatar) return;
    const bool isAllowed = !realtime().room() || avatar->view()->player() == info.sender || view().player() == info.sender;
    if (!isAllowed) return;
    if (isLearning_) movedMeanwhile_.insert(playerId);
    if (const int place = placeOf(avatar); place >= 0) leave(place);
}

// Hits: the client that finds one damages the vehicle and everybody in it.

void TransportScript::ApplyDamage(const Asset<DamageMessage>& hit) {
    if (Tess::WHS) Tess::WHS->PlayWorldSparks(hit->damagePos, hit->damageDir, SoundHitType::bullet, false);
    if (isDead || hit->damage <= 0) return;
    if (Tess::BCS && hit->id_killer == Tess::BCS->playerId()) tellBattle(&BattleListener::hasHit);
    view().call("_ApplyDamage", To::all, hit->damage, hit->id_killer, hit->team, hit->weaponType);
    auto inside = make<DamageMessage>(*hit);
    inside->damage = static_cast<int16_t>(static_cast<float>(hit->damage) / defenceRate);
    // A driver who dies leaves his seat, so this loop and the next one go over copies.
    for (const Ref<PlayerScript>& driver : List<Ref<PlayerScript>>(driversGO)) {
        if (!driver) continue;
        inside->damagePos = driver->transform().position() + up;
        driver->object().sendRequired("ApplyDamage", inside);
    }
}

void TransportScript::ApplyFlash(Vector3 position) {
    for (const Ref<PlayerScript>& driver : List<Ref<PlayerScript>>(driversGO)) {
        if (driver) driver->object().send("ApplyFlash", position);
    }
}

// Every client judges the hits and subtracts the damage, so the next master knows the vehicle's health.
void TransportScript::_ApplyDamage(int16_t damage, int killer, int, int16_t weaponType, const CallInfo& info) {
    if (isDead || damage <= 0 || !isRunBy(killer, info.sender)) return;
    if (!Conduct::canBe(view(), {damage, killer, weaponType}, info)) return;
    health = std::max(0, health - std::min<int>(damage, ballistics::strongestBlast));
    if (health < 1 && view().isMine()) Die(killer);
}

void TransportScript::Die(int killer) {
    if (transportId >= 0 && Tess::WHS && Tess::WHS->hub) Tess::WHS->hub->TransportDead(transportId);
    view().call("_Die", To::all, killer, pointsForKillMe);
}

// Clients may judge a few hits differently. A vehicle falls out of the world, too.
bool TransportScript::canDie() const {
    constexpr float fallen = 50;    // metres above the bottom of the world
    return view().isMine() || isLearning_ || 4 * health <= 3 * maxHealth ||
           transform().position().y < bottomOfTheWorld + fallen;
}

void TransportScript::_Die(int killer, int points, const CallInfo&) {
    if (!canDie()) {
        wreckedBy_ = view().player();
        return;
    }
    if (std::exchange(isDead, true)) return;
    tellPlace(gameTime());
    ExitAll();
    becomeWreck();
    if (!Tess::BCS || killer != Tess::BCS->playerId() || points <= 0) return;
    Tess::BCS->ShowText(transform().position() + up * 2.f, '+' + std::to_string(points));
    Tess::BCS->bonusCounters.add(BonusVariableType::transportKilled);
}

// The wreck keeps the vehicle's rigid body, so it falls and lies alike on all clients.
void TransportScript::becomeWreck() {
    object().setTag("Wreck");
    for (Object* part : object().children()) part->setActive(false);
    if (ragDoll) copy(ragDoll, object());
}

}
