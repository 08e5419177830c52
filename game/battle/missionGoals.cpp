#include "game/battle/missionGoals.h"

#include "engine/base/Random.h"
#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/mapobjects/TriggerScript.h"
#include "game/player/PlayerScript.h"
#include "game/rules/BattleListener.h"

#include <algorithm>
#include <utility>

namespace tess {

namespace {

constexpr const char* killsKey = "k";    // of the room
constexpr float patience = 10;           // seconds for which a mission with a common start waits for more players

std::string of(int done, int all) { return formatText("{0}/{1}", std::min(done, all), all); }

}

// Goal: reach the exit

void MissionReachTheExit::describe(Describe<MissionReachTheExit>& goal) {
    goal.method("FoundItem", &MissionReachTheExit::FoundItem);
}

void MissionReachTheExit::BeginGame() {
    MissionBase::BeginGame();
    frags = number(0);
    std::vector<Vector3> exits;
    for (const Ref<TriggerScript>& trigger : world().all<TriggerScript>()) {
        if (trigger->triggerType == TriggerType::exit) exits.push_back(trigger->transform().position() + up * 2.5f);
    }
    tellBattle(&BattleListener::placesMarked, exits);
}

void MissionReachTheExit::play() {
    if (frags > 0) frags -= refillPlaces();
}

void MissionReachTheExit::exitReached(Pawn& user) {
    constexpr int reward = 100;
    if (auto* avatar = dynamic_cast<PlayerScript*>(&user)) avatar->points += reward;
    const Ref<PlayerScript> own = Tess::BCS->ps;
    if (own && !own->dead) finish(true, Localize::mission_done);
}

void MissionReachTheExit::FoundItem() {
    constexpr int worth = 100;
    if (Tess::BCS->ps) Tess::BCS->ps->points += worth;
}

// Goal: reach the exit in time

void MissionExitInTime::describe(Describe<MissionExitInTime>&) {}

void MissionExitInTime::BeginGame() {
    MissionReachTheExit::BeginGame();
    if (realtime().room()) UpdateState(realtime().room()->properties);
}

void MissionExitInTime::UpdateState(const Table& room) {
    const auto playTime = static_cast<float>(number(1));
    published_.read(room, [playTime](int next, float seconds) {
        const bool isLongEnough = seconds > playTime - patience - PublishedState::lateness;    // a full room begins at once
        return PublishedState::Rule{next == running ? playTime : patience, next == running && isLongEnough};
    });
}

bool MissionExitInTime::waitsForMaster() const { return published_.state() != running && published_.secondsLeft() < 0; }

void MissionExitInTime::update() {
    if (Tess::BCS->gameProcess == Battle::GameProcess::start) return waitForPlayers();
    MissionReachTheExit::update();
}

// The master starts the time for all players at the same moment.
void MissionExitInTime::waitForPlayers() {
    const Ref<NetworkRoom> room = realtime().room();
    if (!room) return;
    const bool isMaster = realtime().player().isMaster();
    if (isMaster && published_.state() == PublishedState::none) published_.publish(waiting, patience);
    const bool isFull = room->maximum() > 0 && room->count() >= room->maximum();
    if (isMaster && published_.state() == waiting && (isFull || published_.secondsLeft() <= 0)) {
        room->setVisible(false);
        published_.publish(running, static_cast<float>(number(1)));
    }
    if (published_.state() != running) {
        const int left = std::max(0, static_cast<int>(std::ceil(published_.secondsLeft())));
        return giveOrder(formatText(Localize::T("Waiting for players: {0}"), std::to_string(left) + Localize::sec));
    }
    limitTime(published_.secondsLeft());
    Tess::BCS.as<BattleControllerScript>()->EnterGame();
    tellProgress("");
}

void MissionExitInTime::play() {
    Tess::BCS->showTimer();
    if (Tess::BCS->isTimeOver()) return finish(false, Localize::BCS_endGame_timeout);
    MissionReachTheExit::play();
}

// Goal: survive

void MissionHoldNSecond::describe(Describe<MissionHoldNSecond>& goal) {
    goal.method("PlayerDie", &MissionHoldNSecond::PlayerDie).method("PlayerRespawn", &MissionHoldNSecond::PlayerRespawn);
}

void MissionHoldNSecond::BeginGame() {
    MissionBase::BeginGame();
    limitTime(static_cast<float>(number(1)));
}

void MissionHoldNSecond::play() {
    constexpr float pause = 2;    // seconds between two monsters, for one player
    constexpr int most = 5;       // monsters for each living player
    Tess::BCS->showTimer();
    const auto living = std::ssize(Tess::BCS->placesOfLiving());
    if (Tess::BCS->isTimeOver()) {
        const std::string defeat = living > 0 ? Localize::T("You have fallen") : Localize::BCS_endGame_noSuvivours;
        return finish(!playerDead, playerDead ? defeat : Localize::mission_done);
    }
    if (living == 0 || gameTime() < nextSpawn_ || !realtime().player().isMaster()) return;
    nextSpawn_ = gameTime() + pause / static_cast<float>(living);
    if (std::ssize(Pawn::livingMonsters()) < most * living) SpawnMonsters(number(2, -1), -1);
}

// Goal: kill monsters

void MissionKillNMonsters::describe(Describe<MissionKillNMonsters>& goal) {
    goal.field("monsterKilled", &MissionKillNMonsters::monsterKilled)
        .method("KilledMonster", &MissionKillNMonsters::KilledMonster);
}

void MissionKillNMonsters::BeginGame() {
    MissionBase::BeginGame();
    nextSpawn = gameTime() + randomFloat(5, 15);
}

void MissionKillNMonsters::KilledMonster(const Ref<PlayerScript>& killer) { monsterKilled += killer && killer->isOwn(); }

void MissionKillNMonsters::play() {
    const int wanted = number(0), most = number(1), monsterType = number(2, -1), wave = number(3, -1);
    tellProgress(of(monsterKilled, wanted));
    if (monsterKilled >= wanted) return finish(true, Localize::mission_done);
    if (gameTime() < nextSpawn || !realtime().player().isMaster() || std::ssize(Pawn::livingMonsters()) >= most) return;
    nextSpawn = gameTime() + randomFloat(1, wave < 0 ? 5.f : static_cast<float>(wave + 1));
    SpawnMonsters(monsterType, wave);
}

// Goal: kill monsters in time

void MissionKillMonstersInTime::describe(Describe<MissionKillMonstersInTime>& goal) {
    goal.field("monsterKilled", &MissionKillMonstersInTime::monsterKilled)
        .method("KilledMonster", &MissionKillMonstersInTime::KilledMonster)
        .method("MonsterDead", &MissionKillMonstersInTime::MonsterDead);
}

void MissionKillMonstersInTime::BeginGame() {
    MissionBase::BeginGame();
    limitTime(static_cast<float>(number(1)));
    if (realtime().room()) UpdateState(realtime().room()->properties);
    monsterKilled = std::min(monsterKilled, number(0) - 1);    // nobody can tell a newcomer that the mission is done
}

// All clients count the kills. Only late and returning ones have missed some.
void MissionKillMonstersInTime::UpdateState(const Table& room) {
    if (std::exchange(room_, realtime().room()) != realtime().room())
        monsterKilled = std::max(monsterKilled, room[killsKey].as<int>(0));
}

// A helper's own client also gets this message for the helper.
void MissionKillMonstersInTime::KilledMonster(const Ref<PlayerScript>&) { isKilled_ = true; }

// Each monster counts once, so the mission ends for all players at the same moment.
void MissionKillMonstersInTime::MonsterDead() {
    if (!std::exchange(isKilled_, false)) return;
    ++monsterKilled;
    if (realtime().room() && realtime().player().isMaster()) realtime().room()->set({{killsKey, monsterKilled}});
}

void MissionKillMonstersInTime::play() {
    Tess::BCS->showTimer();
    tellProgress(of(monsterKilled, number(0)));
    if (monsterKilled >= number(0)) return finish(true, Localize::mission_done);
    if (Tess::BCS->isTimeOver()) return finish(false, Localize::BCS_endGame_timeout + "  " + of(monsterKilled, number(0)));
    refillPlaces();
}

}
