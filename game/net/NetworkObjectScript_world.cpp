#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/weapons/attacks.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

// The hub's operations on flags, monsters, vehicles and map items.
namespace tess {

namespace {

constexpr float longestWire = 19;    // metres between a thing and the button that moves it

// Until its monster or vehicle is dead, a respawn point asks for no other one.
constexpr float whileAlive = 999999;

template<class T>
Ref<T> placeOf(const List<Ref<T>>& places, int number) {
    return number >= 0 && static_cast<size_t>(number) < places.size() ? places[number] : Ref<T>();
}
Ref<MonsterRespawnScript> monsterPlace(int number) {
    return Tess::WHS ? placeOf(Tess::WHS->monsterRespawnS, number) : nullptr;
}
Ref<TransportRespawnScript> transportPlace(int number) {
    return Tess::WHS ? placeOf(Tess::WHS->transportRespawnS, number) : nullptr;
}

bool isTeam(int team) { return team >= -1 && team < 4; }

// Sends the message to the domination point that belongs to the map item with this number.
void tellPoint(int number, Name message, const std::vector<Value>& arguments) {
    for (const Ref<Object>& point : world().tagged("DominatingPoint")) {
        const Ref<ItemPropsScript> item = point->getInParents<ItemPropsScript>();
        if (item && item->id == number) point->sendTo(message, arguments);
    }
}

// The avatar asks again while it touches the flag or the point, so a refusal costs it only a moment.
bool mayTake(int player, const CallInfo& info) {
    const Ref<Pawn> pawn = pawnOfSender(player, info);
    if (pawn && pawn->hasJumped()) throw std::invalid_argument("a player who has jumped across the map");
    return static_cast<bool>(pawn);
}

// Monsters push doors open, and the master moves the monsters.
bool isMonsterNear(Vector3 place, float reach) {
    return std::ranges::any_of(Pawn::livingMonsters(), [&](const Ref<Pawn>& monster) {
        return monster->distanceFrom(place) < reach + delays::copyError;
    });
}

// The rules tell when the master may open a hatch or a gate.
bool mayOpen(int thing, int state) {
    const Ref<Object> item = Tess::WHS->FindItem(thing);
    const Ref<ItemPropsScript> properties = item ? item->get<ItemPropsScript>() : nullptr;
    return !properties || !properties->onlyByMaster || state == 0 || rules().mayOpen(*item);
}

void log(const char* what, int number) { logInfo(std::string(what) + " id=" + std::to_string(number)); }

// Any member can tell the end of a monster or a vehicle. The call counts once for each of them, so nobody can put off the next one by
// repeating it.
void noteEnd(float& lastEnd, const char* call, int place) {
    if (lastEnd != 0 && lastEnd <= gameTime()) return;
    log(call, place);
    lastEnd = gameTime();
}

}

// Flags and points

void NetworkObjectScript::_AskFlagState(int team, int state, int player, const CallInfo& info) {
    if (!mayTake(player, info)) return;
    for (const Ref<Object>& flag : world().tagged("Flag"))
        flag->sendTo("AskFlagState", std::vector<Value>{team, state, player});
}

void NetworkObjectScript::_ChangeFlagState(int team, int state, int player, const CallInfo& info) {
    if (state < 0 || state > static_cast<int>(FlagState::dropped) || !isDecision(info)) return;
    const bool isTaken = state == static_cast<int>(FlagState::captured);
    if (isTaken && info.isForAll && !rules().mayCarry(team, player))
        throw std::invalid_argument("a flag that nobody touches");
    if (state == static_cast<int>(FlagState::onBase) && info.isForAll && !rules().mayReturn(team, player))
        throw std::invalid_argument("a flag that nobody has brought home");
    if (state == static_cast<int>(FlagState::dropped) && info.isForAll && !rules().mayDrop(team))
        throw std::invalid_argument("a flag whose carrier still has it");
    // An answer to this client alone tells where the flag is, but can't prepare a point.
    const int actor = state == static_cast<int>(FlagState::onBase) && !info.isForAll ? 0 : player;
    for (const Ref<Object>& flag : world().tagged("Flag"))
        flag->sendTo("ChangeFlagState", std::vector<Value>{team, state, actor});
}

void NetworkObjectScript::_PlaceFlag(int team, Vector3 place, float lain, const CallInfo& info) {
    if (!isDecision(info)) return;
    for (const Ref<Object>& flag : world().tagged("Flag"))
        flag->sendTo("PlaceFlag", std::vector<Value>{team, place, lain, info.isForAll});
}

void NetworkObjectScript::_FlagCaptured(int player, int team, int loser, const CallInfo&) {
    constexpr double asPoints = 10;
    if (!isTeam(team) || !isTeam(loser)) return;
    if (inRoom() && !scores_.take(asPoints, realtime().time()))
        throw std::invalid_argument("flags that are captured too quickly");
    Tess::BCS->scoredAt = realTime();
    if (!isOver()) tellMode("FlagCaptured", {player, team, loser});
}

void NetworkObjectScript::_AskForPoint(int point, int team, int player, const CallInfo& info) {
    if (isTeam(team) && mayTake(player, info)) tellPoint(point, "AskForPoint", {team, player, info.time});
}

void NetworkObjectScript::_ChangeDominatingPointState(int point, int team, const CallInfo& info) {
    if (!isTeam(team) || !isDecision(info)) return;
    // After a stall, this client sees avatars where they were, and can't judge.
    constexpr float catchesUp = 3;    // seconds
    const Ref<NetworkObjectScript> own = Tess::BCS->NO;
    const bool canJudge = !own || realTime() > own->stalledAt_ + catchesUp;
    if (info.isForAll && canJudge && !rules().mayHold(point, team))
        throw std::invalid_argument("a point that nobody there has asked for");
    tellPoint(point, "ChangeTeam", {team, info.time});
}

// Monsters and bots

Ref<Object> NetworkObjectScript::SpawnMonster(const std::string& name, Vector3 position, float yaw) {
    const List<MonsterDesc>& kinds = Tess::OH->monsterKinds;
    const bool isKnown = std::ranges::any_of(kinds, [&](const MonsterDesc& kind) { return kind.name() == name; });
    Ref<Object> monster =
        isKnown && isMaster() ? realtime().createRoomObject(name, position, rotationAbout(up, yaw)) : nullptr;
    if (!monster) logError("Cant spawn: " + name);
    return monster;
}

void NetworkObjectScript::_RequestToRespawnMonster(int place, const CallInfo&) {
    auto point = monsterPlace(place);
    if (!isMaster() || !point) return;
    // Any member can tell that the last monster of this place is dead.
    const bool isTaken = std::ranges::any_of(Pawn::livingMonsters(),
                                             [place](const Ref<Pawn>& monster) { return monster->placeOfBirth() == place; });
    if (isTaken || gameTime() - Tess::WHS->monsterLastDieTime[place] < point->delay())
        return tell(To::all, "_MonsterAlifeYet", place);
    tell(To::all, "_OrderToCreateMonster", place);
}

void NetworkObjectScript::_MonsterAlifeYet(int place, const CallInfo&) {
    if (!monsterPlace(place)) return;
    log("_MonsterAlifeYet", place);
    Tess::WHS->monsterLastDieTime[place] = gameTime() + whileAlive;
}

void NetworkObjectScript::_OrderToCreateMonster(int place, const CallInfo&) {
    auto point = monsterPlace(place);
    if (!point) return;
    log("_OrderToCreateMonster", place);
    Tess::WHS->monsterLastDieTime[place] = gameTime() + whileAlive;
    if (!isMaster() || !inRoom()) return;
    const Transform& at = point->transform();
    Ref<Object> monster = SpawnMonster(Tess::OH->monsterKinds[point->kind].name(), at.position(), at.angles().y);
    if (monster) point->configure(*monster, place);
}

void NetworkObjectScript::_MonsterDead(int place, const CallInfo&) {
    if (monsterPlace(place)) noteEnd(Tess::WHS->monsterLastDieTime[place], "_MonsterDead", place);
}

void NetworkObjectScript::_MakeBot(const CallInfo&) {
    if (!rules().takesBots()) throw std::invalid_argument("a bot in a battle without bots");
    bool hasSides = Tess::BCS->gameMode == GameMode::teams && Tess::BCS->ps;
    const Value team = !hasSides ? -1 : Tess::BCS->ps->team == 0 ? 1 : 0;
    Tess::BCS->call("SpawnBot", {&team, 1});
}

// Vehicles

void NetworkObjectScript::_RequestToRespawnTransport(int place, const CallInfo&) {
    auto point = transportPlace(place);
    if (!isMaster() || !point) return;
    const float lastEnd = Tess::WHS->transportLastDieTime[place];
    if (lastEnd > gameTime())
        tell(To::all, "_TransportAlifeYet", place);
    else if (gameTime() >= lastEnd + point->delay())    // before that, the place itself waits for the moment
        point->OrderToCreateTransport();
}

// An order is no more than a request: the delay holds for each sender.
void NetworkObjectScript::_OrderToCreateTransport(int place, const CallInfo& info) {
    _RequestToRespawnTransport(place, info);
}

void NetworkObjectScript::_TransportAlifeYet(int place, const CallInfo&) {
    if (!transportPlace(place)) return;
    log("_TransportAlifeYet", place);
    Tess::WHS->transportLastDieTime[place] = gameTime() + whileAlive;
}

void NetworkObjectScript::_TransportDead(int place, const CallInfo&) {
    if (transportPlace(place)) noteEnd(Tess::WHS->transportLastDieTime[place], "_TransportDead", place);
}

// Map items

void NetworkObjectScript::_ChangeItemState(int item, int state, const CallInfo& info) {
    if (!Tess::WHS || item < 0) return;
    const Ref<Object> thing = Tess::WHS->FindItem(item);
    const Ref<ItemPropsScript> properties = thing ? thing->get<ItemPropsScript>() : nullptr;
    if (!properties) return;
    if (inRoom()) checkChange(*thing, state, info);
    Tess::WHS->change(item, state);
}

void NetworkObjectScript::checkChange(const Object& thing, int state, const CallInfo& info) {
    const auto& properties = *thing.get<ItemPropsScript>();
    const bool isMasters = info.sender && info.sender->isMaster();
    if (properties.onlyByMaster) {
        if (isMasters && (state == 0 ? rules().mayResetMap() : rules().mayOpen(thing))) return;
        throw std::invalid_argument("a way that may not be opened or shut now");
    }
    const Vector3 place = thing.transform().position();
    const bool isNear = avatarNear(info, place, longestWire) || (isMasters && isMonsterNear(place, longestWire));
    const bool isRare = uses_.try_emplace(properties.id, 0.5, 12).first->second.take(1, realtime().time());
    if (!isNear || !isRare || !things_.take(1, realtime().time()))
        throw std::invalid_argument("a thing that is changed from afar, or too often");
}

void NetworkObjectScript::ResetItems() {
    tellRoom(To::others, "_ResetItems");
    _ResetItems(PMI::Def());
}

void NetworkObjectScript::_ResetItems(const CallInfo& info) {
    if (inRoom() && info.sender && !rules().mayResetMap()) throw std::invalid_argument("doors that are shut during a round");
    if (Tess::WHS) Tess::WHS->resetItems();
}

void NetworkObjectScript::_SetAAParameters(int area, int status, const CallInfo& info) {
    const Ref<Object> part = Tess::WHS && area >= 0 ? Tess::WHS->FindAA(area) : nullptr;
    if (!part || !things_.take(1, realtime().time())) return;
    if (inRoom()) {
        // A wire with a delay can switch the area once more when the avatar has gone on. Newcomers haven't seen it begin.
        bool& isDelayed = delayedAreas_.try_emplace(area, view().wasHereFirst()).first->second;
        const bool isNear = static_cast<bool>(avatarNear(info, part->transform().position(), longestWire));
        if (!std::exchange(isDelayed, isNear) && !isNear) throw std::invalid_argument("an area that is switched from afar");
    }
    Tess::WHS->change(-1 - area, status);
}

// All members hear each change, so the next master knows all of them.
void NetworkObjectScript::keepMapChanges() {
    constexpr float pause = 0.3f;    // seconds between two writes
    if (!inRoom() || !isMaster() || !Tess::WHS || realTime() < nextKeep_) return;
    const Value changes = Tess::WHS->changes;
    if (Tess::WHS->changes.empty() || realtime().room()->properties[WorldHolderScript::changesKey] == changes) return;
    nextKeep_ = realTime() + pause;
    realtime().room()->set({{WorldHolderScript::changesKey, changes}});
}

// States that this client was told by calls are newer than the room's record.
void NetworkObjectScript::takeMapChanges() {
    if (!inRoom() || !Tess::WHS) return;
    for (auto [thing, state] :
         realtime().room()->properties[WorldHolderScript::changesKey].as<std::map<int32_t, int32_t>>({})) {
        if (!Tess::WHS->changes.contains(thing) && mayOpen(thing, state)) Tess::WHS->change(thing, state);
    }
}

void NetworkObjectScript::relearnMap() {
    if (Tess::WHS) Tess::WHS->changes.clear();
    takeMapChanges();
}

void NetworkObjectScript::_CreateLaser(int16_t point, int16_t lookTarget, const CallInfo&) {
    if (!Tess::WHS) return;
    const Value laser[] = {point, lookTarget};
    for (const Ref<ItemPropsScript>& item : List<Ref<ItemPropsScript>>(Tess::WHS->gameItems)) {
        if (item) item->object().sendTo("CreateLaer", laser);
    }
}

// Any object

void NetworkObjectScript::DestroyObject(Object& thing) {
    Ref<NetworkView> itsView = thing.getBelow<NetworkView>(true);
    if (itsView)
        tellRoom(itsView->player(), "_NetDestroy", itsView);
    else
        destroy(thing);
}

// Each member removes only his own things.
void NetworkObjectScript::_NetDestroy(Ref<NetworkView> thing, const CallInfo&) {
    if (thing && thing->isMine() && view().isMine()) realtime().destroy(thing->object());
}

}
