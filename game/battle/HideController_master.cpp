#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/battle/HideController.h"
#include "game/battle/infection.h"
#include "game/battle/weaponsOnMap.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/mapobjects/AmmoDrop.h"
#include "game/mapobjects/LukeExit.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/rules/AmmoSpawner.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/weapons/WeaponWorld.h"
#include "game/world/ItemPropsScript.h"

#include <algorithm>

// The master's decisions in the infection. They are based on the room's properties.
namespace tess {

namespace {

constexpr const char* chosenKey = "chosen";    // room property: members who have already been alone against all others
constexpr const char* diceKey = "@dice";       // room property: a random number that only the relay writes
constexpr const char* startKey = "srt";        // room property: the time at which play on this map began

bool isHere(const PlayerInfo& row) { return row.ps && row.ps->presence() == Presence::living; }

}

void HideController::decide() {
    const bool isTime = published_.secondsLeft() <= 0;
    switch (state()) {
    case delayBefore: return waitForPlayers();
    case spawnAndMutate: return isTime ? mutate() : void();
    case playRoundTillEnd: return judge();
    case end: return afterRound();
    case nextMap: return isTime ? moveOn() : void();
    default: return isTime ? beginRound() : void();
    }
}

// Before the hunt

void HideController::beginRound() {
    NetworkRoom& room = *realtime().room();
    room.setOpen(true);
    DestroyAmmoAndWeapon(true, true);
    SpawnRandom();
    countFinishSession.clear();
    nextCheck_ = 0;
    Table news{{"round", round_ + 1}, {"iventNum", 0}, {"counter", counterInfected}};
    if (!room.properties.contains(startKey)) news.set(startKey, static_cast<int>(realtime().time()));
    published_.publish(delayBefore, 0, PublishedState::none, news);
}

void HideController::waitForPlayers() {
    constexpr float pause = 10;                                                    // seconds
    if (!realtime().room()->properties.contains(startKey)) return beginRound();    // the map is new
    if (gameTime() < nextCheck_) return;
    nextCheck_ = gameTime() + pause;
    if (count_.playing > 1) published_.publish(spawnAndMutate, config().preRoundDelay);
}

int HideController::eventFor(int people) const {
    if (skipsRounds_) return standard;
    std::vector<infection::Event> events;
    for (const HideConfigObject::Ivents& row : config().events) events.push_back({row.chancIvent, row.countPeople});
    events.resize(std::min<size_t>(events.size(), superHuman + 1));
    const NetworkRoom& room = *realtime().room();
    const int roll = infection::rollOf(room.name(), room.properties[diceKey].as<int>(0), round_);
    return static_cast<int>(infection::chooseEvent(roll, people, events, *Tess::GPS));
}

void HideController::mutate() {
    const int event = eventFor(countPeople());
    realtime().room()->set({{"iventNum", event}});    // avatars' abilities depend on the event
    if (event == superZombie)
        SetSuper(0, 1);
    else if (event == superHuman)
        SetSuper(1, 0);
    else
        StandartIvent();
    published_.publish(playRoundTillEnd, config().RoundDelay, PublishedState::none, {{"counter", countedRounds()}});
}

void HideController::StandartIvent() {
    std::vector<Ref<PlayerScript>> avatars;
    std::vector<infection::Human> people;
    for (const PlayerInfo& row : battle().playersInfo) {
        if (!isHere(row) || row.ps->team == 0) continue;
        const auto known = counterInfected.find(row.ps->onlineId);
        avatars.push_back(row.ps);
        people.push_back({row.ps->characterConf[CardsParamObj::TypeBuffs::ChanceInfection],
                          known == counterInfected.end() ? 0 : known->second, !row.ps->runsHere()});
    }
    const int wanted = infection::firstZombies(static_cast<int>(battle().playersInfo.size()), Tess::GPS->zDiv);
    for (size_t chosen : infection::chooseZombies(people, wanted, dice()))
        avatars[chosen]->SendSetTeam(0, false, true, true, false);
}

// Event: one super zombie or super human against everybody else. Shots use up no rounds then, so the ammunition goes, except in
// the first round of a room.
void HideController::SetSuper(int teamSuper, int team) {
    const int key = GetKey();
    for (const PlayerInfo& row : List(battle().playersInfo)) {    // a copy, since a change of side builds the table anew
        if (!isHere(row)) continue;
        const bool isChosen = row.ps->onlineId == key;
        row.ps->SendSetTeam(isChosen ? teamSuper : team, false, isChosen, true, isChosen);
    }
    DestroyAmmoAndWeapon(round_ > 1, false);
}

int HideController::anyLiving() const {
    std::vector<int> living;
    for (const PlayerInfo& row : battle().playersInfo) {
        if (isHere(row)) living.push_back(row.ps->onlineId);
    }
    return living.empty() ? battle().playerId() : anyOf(living);
}

// Chooses the avatar for the event. Each player has one turn before anybody has a second one. Bots only replace players.
int HideController::GetKey() {
    NetworkRoom& room = *realtime().room();
    auto chosen = room.properties[chosenKey].as<std::vector<int32_t>>({});
    std::vector<Ref<PlayerScript>> people, others;
    for (const PlayerInfo& row : battle().playersInfo) {
        if (!isHere(row) || row.ps->bot) continue;
        people.push_back(row.ps);
        if (std::ranges::find(chosen, row.ps->player()->number()) == chosen.end()) others.push_back(row.ps);
    }
    if (people.empty()) return anyLiving();
    if (others.empty()) chosen.clear();
    const Ref<PlayerScript> key = anyOf(others.empty() ? people : others);
    chosen.push_back(key->player()->number());
    room.set({{chosenKey, chosen}});
    return key->onlineId;
}

// An event sets one super avatar against all others: event 1 a zombie, event 2 a human. Another player who returns on that side
// stays there as a common avatar.
void HideController::cameBack(PlayerScript& avatar) {
    const int side = _eventNum - 1;
    if (side >= 0 && avatar.team == side && avatar.presence() == Presence::living)
        avatar.SendSetTeam(side, false, false, true, false);
}

std::map<int32_t, int32_t> HideController::countedRounds() const {
    std::map<int32_t, int32_t> counted;
    for (const PlayerInfo& row : battle().playersInfo) {
        if (!isHere(row)) continue;
        const auto before = counterInfected.find(row.ps->onlineId);
        const int rounds = before == counterInfected.end() ? 0 : before->second;
        counted[row.ps->onlineId] = row.ps->team == 0 ? 0 : rounds + 1;
    }
    return counted;
}

// The hunt

bool HideController::hasEnded() const {
    const bool isSideGone = GetCountZombies() == 0 || countPeople() == 0;
    return published_.secondsLeft() <= 0 || (isSideGone && !waitsForLast());
}

// The last player of a side may have lost his connection for a moment only.
bool HideController::isAwaited(int side) const {
    return (side == 0 ? GetCountZombies() : countPeople()) == 0 && battle().mayComeBack(side) &&
           gameTime() < bothLivedAt_ + PlayersTable::patience;
}

int HideController::winnerNow() const {
    return countPeople() > 0 || GetCountZombies() == 0 || count_.escaped > 0 || isAwaited(1) ? 1 : 0;
}

void HideController::judge() {
    if (gameTime() < nextCheck_) return;
    nextCheck_ = gameTime() + 1;
    if (count_.playing < 2 && !waitsForLast()) return beginRound();
    if (hasEnded()) return finish(winnerNow());
    if (mayOpenHatch()) OpenLuke();
}

// The last human gets a chance to escape. Humans with silent clients may be alive; a stall here silences all clients.
bool HideController::mayOpenHatch() const {
    return !Lukes.empty() && !openHatch() && !battle().mayComeBack(1) && _eventNum == standard && countPeople() == 1 &&
           count_.playing >= 3;
}

// Two living humans are accepted, too, because this client may not know of the latest death yet.
bool HideController::mayOpen(const Object&) const {
    return isRunning() && _eventNum == standard && battle().count().living[1] <= 2;
}

void HideController::OpenLuke() {
    const Ref<ItemPropsScript> item = anyOf(Lukes)->get<ItemPropsScript>();
    battle().NO->ChangeItemState(item->id, LukeExit::open);
}

void HideController::SetCountFinishSession(int voter, int) {
    count_ = battle().count();
    if (!isRunning() || !realtime().player().isMaster() || !hasEnded()) return;
    countFinishSession.insert(voter);
    if (countFinishSession.size() < std::max<size_t>(1, realtime().players().size() / 2)) return;
    logInfo("FinishSession");
    finish(winnerNow());
}

// After the hunt

void HideController::finish(int winner) {
    // A former master may have told the score before he left.
    if (std::exchange(scored_, round_) != round_) battle().NO->ChangeTeamScore(1, winner);
    if (Tess::SS) Tess::SS->SendStatCount("hideRound", winner);
    published_.publish(end, 0, winner, {{endedKey, round_}, {winnerKey, winner}});
    afterRound();
}

float HideController::pauseAfterRound() {
    constexpr float bannerShown = 3, newsTakes = 0.5f;    // seconds; the next round begins a moment later for the others
    return static_cast<float>(Tess::GPS->SecondsToStartNewRound) + bannerShown - newsTakes;
}

void HideController::afterRound() {
    DestroyAmmoAndWeapon(true, true);
    battle().NO->ResetItems();
    const bool movesOn = hasPlayedLong() && CheckNewMap() != noMapYet;
    if (movesOn) realtime().room()->setOpen(false);
    published_.publish(movesOn ? nextMap : restart, pauseAfterRound(), winner());
}

// Members remember the first time that the room tells, so the master can't change the map when he likes.
void HideController::noteStart(const Table& room) {
    if (startedAt_ == 0) startedAt_ = room[startKey].as<int>(0);
}

bool HideController::hasPlayedLong(float lateness) const {
    const int most = Tess::GPS->nextMapTime >= 1 ? Tess::GPS->nextMapTime : config().nextMapTime;
    return realtime().time() + lateness - startedAt_ > most;
}

// The next map in the table that supports this game type and has room for all members.
MapId HideController::CheckNewMap() const {
    const List<BuiltInMap>& maps = Tess::OH->mapTable.maps;
    const MapId now = Tess::OH->tempMap->Id;
    for (size_t step = 1; step < maps.size(); ++step) {
        const BuiltInMap& map = maps[(static_cast<size_t>(now) + step) % maps.size()];
        if (map.supports(battle().gameType) && map.playersMax >= realtime().room()->count()) return map.Id;
    }
    return noMapYet;
}

void HideController::moveOn() {
    const MapId next = CheckNewMap();
    if (next == noMapYet) return beginRound();
    Tess::OH->AutoNextMap(next, {startKey}, {"state", "iventNum"}, {delayBefore, standard});
}

// Things on the map

void HideController::SpawnRandom() {
    std::vector<Vector3> places;
    for (const Ref<Object>& place : respWeapons) places.push_back(place->transform().position());
    const Ref<AmmoSpawner> ofMap = AmmoSpawner::ofMap();
    layOutWeapons(ofMap && !ofMap->weapon.empty() ? ofMap->weapon : config().weaponsToSpawn, places);
    const auto& ammo = ofMap ? ofMap->ammo : config().ammoToSpawn;
    std::vector<int> most;
    for (const HideConfigObject::AmmoConfig& row : ammo) most.push_back(row.maxCount);
    for (size_t row : infection::chooseAmmo(most, dice())) {
        if (places.empty()) return;
        realtime().createRoomObject(ammo[row].ammoToSpawn->root().name(), takeAny(places));
    }
}

void HideController::DestroyAmmoAndWeapon(bool ammo, bool weapons) {
    if (ammo) {
        for (const Ref<AmmoDrop>& box : world().all<AmmoDrop>()) box->DestroObj();
    }
    if (weapons) {
        for (const Ref<WeaponWorld>& weapon : List(WeaponWorld::weaponList)) weapon->DestroObj();
    }
}

// Console

void HideController::CMD_showinfo() {
    logInfo("o,.,o - > EVENT_SUPER_LIST");
    const auto chosen = realtime().room()->properties[chosenKey].as<std::vector<int32_t>>({});
    if (!realtime().player().isMaster()) {
        logInfo("... you are not room master");
    } else if (chosen.empty()) {
        logInfo("The list is empty. The event has not yet started.");
    } else {
        for (int number : chosen) {
            const Ref<PlayerScript> avatar = battle().FindPlayerByPP(realtime().room()->player(number));
            if (avatar) logInfo(avatar->playerName);
        }
    }
    logInfo("o,.,o - > INFECTION_LIST");
    for (const auto& [id, rounds] : counterInfected) {
        const Ref<PlayerScript> avatar = battle().FindPlayerById(id);
        if (!avatar) continue;
        const float chance = avatar->characterConf[CardsParamObj::TypeBuffs::ChanceInfection];
        logInfo(formatText("{0} = {1}", avatar->playerName, static_cast<float>(rounds) + chance));
    }
}

// Ends the round of all players who give this command.
void HideController::CMD_losewin(const List<std::string>& words) {
    const int winner = TryConvert::ToInt(words[1]) == 0 ? 0 : 1;
    if (!isRunning()) return;
    calledOff_ = round_;
    if (realtime().player().isMaster()) finish(winner);
}

}
