#include "game/battle/Survival.h"

#include "engine/base/Random.h"
#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/SurvivalRespawnScript.h"
#include "game/battle/monsterPlaces.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/server/InventoryScript.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float firstPause = 1, usualPause = 15, respite = 5;    // seconds; respite: after the end of a wave
constexpr float spawnDelay = 3.5f;                               // seconds between two monsters, for one player
constexpr int maxMonstersPerPlayer = 10;

}

void Survival::describe(Describe<Survival>& rules) {
    rules.field("maxWave", &Survival::maxWave)
        .field("survivalWaveNum", &Survival::survivalWaveNum)
        .field("survivalKilledMonsters", &Survival::survivalKilledMonsters)
        .method("MonsterDead", &Survival::MonsterDead);
}

float Survival::pause() const {
    if (state() == wave || state() == PublishedState::none || survivalWaveNum > maxWave) return 0;
    return std::max(state_.secondsLeft(), 0.f) + (state() == endwave ? usualPause : 0);
}

// State of the room

void Survival::UpdateState(const Table& room) {
    const bool hasPlayed = state() != PublishedState::none;
    // A newcomer doesn't believe that all waves are beaten.
    const int most = state() == PublishedState::none ? maxWave : maxWave + 1;
    const int number = std::clamp(room["wave"].as<int>(0), 0, most);
    const bool isNew = state_.read(room, [&](int next, float seconds) { return ruleOf(next, seconds, number); });
    // The master fills up the supplies of all players between two waves, but a disconnected client doesn't hear of it.
    const bool hasMissedPause = state_.isBack() && number > survivalWaveNum;
    if (hasMissedPause && Tess::BCS->ps) Tess::BCS->ps->RestoreInventory();
    if (isNew || state_.isBack()) survivalWaveNum = number;
    hasMissedKills_ = state_.isBack() || (hasMissedKills_ && !(isNew && state() == wave));
    if (!isNew) return;
    movedOnAt_ = gameTime();
    if (state() == prewave) countSuppliesAnew();
    if (state() == wave) survivalKilledMonsters = 0;
    if (state() == endwave) {
        Tess::BCS->bonusCounters.add(BonusVariableType::survivalWave);
        const bool isClear = Pawn::livingMonsters().empty();
        tellBattle(&BattleListener::message,
                   Localize::T(isClear ? "The wave is beaten" : "The wave is beaten, but some monsters are left"), respite);
    }
    if (state() == end) finish(survivalWaveNum > maxWave, hasPlayed && state_.isBack());
}

// Only the owner's client hears that the master fills up its avatar's supplies. The others know when he does that.
void Survival::countSuppliesAnew() {
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (row.ps && !row.ps->isPlayedHere()) row.ps->renewItems();
    }
}

// Every client sees which monsters and players die, and all clients share the clock.
PublishedState::Rule Survival::ruleOf(int next, float seconds, int number) const {
    const bool isTime = state_.secondsLeft() < PublishedState::lateness;
    switch (next) {
    case prewave: {
        const bool isWholePause = seconds > usualPause - PublishedState::lateness;
        return {usualPause, state() == endwave && isTime && isWholePause && number == survivalWaveNum};
    }
    case wave: return {0, state() == prewave && isTime && number == survivalWaveNum};
    case endwave: {
        const int monsters = numMonsters(selectMonsters(Tess::OH->monsterKinds, survivalWaveNum));    // for one player
        const bool isBeaten = survivalKilledMonsters > 0 && 2 * survivalKilledMonsters >= monsters;
        return {respite, state() == wave && isBeaten && number == survivalWaveNum + 1};
    }
    default: return {0, survivalWaveNum > maxWave || !hasStanding()};
    }
}

// The siege may be lost although somebody lives: a player was just helped up, and the master hadn't heard of it yet.
bool Survival::hasStanding() {
    return std::ranges::any_of(Tess::BCS->playersInfo, [](const PlayerInfo& row) {
        return row.ps && row.ps->presence() == Presence::living &&
               gameTime() > row.ps->spawnTime + static_cast<float>(delays::roundTrip);
    });
}

// A returning client gets the monsters before it hears of their wave.
bool Survival::takesMonster(const std::string& kind) const {
    const std::vector<MonsterWave> monsters = selectMonsters(Tess::OH->monsterKinds, survivalWaveNum);
    const bool isOfWave = std::ranges::find(monsters, kind, &MonsterWave::prefabName) != monsters.end();
    return (isOfWave || Tess::BCS->isReconnecting) && GameTypeControllerBase::takesMonster(kind);
}

size_t Survival::monsterLimit() const {
    constexpr size_t notYetHeard = 2;    // dead ones
    const int forEach = mostMonsters(selectMonsters(Tess::OH->monsterKinds, survivalWaveNum));
    return Tess::BCS->isReconnecting ? GameTypeControllerBase::monsterLimit()
                                     : static_cast<size_t>(forEach) * realtime().players().size() + notYetHeard;
}

void Survival::MonsterDead() {
    ++survivalKilledMonsters;
    movedOnAt_ = gameTime();
}

void Survival::becameMaster() { state_.confirm({{"wave", survivalWaveNum}}); }

// Tells late and returning players how far the wave has come. All others have counted the kills.
void Survival::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) return stream.write(survivalKilledMonsters);
    const int told = stream.read<int>();
    if (hasMissedKills_) survivalKilledMonsters = told;
}

void Survival::finish(bool won, bool wasAway) {
    if (Tess::BCS->gameProcess != Battle::GameProcess::game) return;
    // The living avatar of a newcomer has joined since the last death. Returning players begin a life, too.
    const bool hasFallen = wasAway || (Tess::BCS->ps && Tess::BCS->ps->dead);
    Tess::BCS->endGameTitle = won ? Localize::T("All waves are beaten")
                              : hasFallen
                                  ? formatText(Localize::T("Fallen in wave {0}"), std::min(survivalWaveNum, maxWave) + 1)
                                  : Localize::shooter_end_battle;
    Tess::BCS->EndGame(won ? EndGameType::win : EndGameType::lose, true);
}

// Frame

void Survival::update() {
    if (Tess::BCS->gameProcess != Battle::GameProcess::game) return;
    if (state_.isRefused()) UpdateState(realtime().room()->properties);
    if (!Tess::BCS->placesOfLiving().empty() || Tess::BCS->isReconnecting) livingAt_ = gameTime();
    markFallen();
    DisplayPoints();
    tellOrder();
    if (realtime().player().isMaster()) run();
}

void Survival::tellOrder() {
    const Ref<PlayerScript> own = Tess::BCS->ps;
    if (state() != wave || !own || own->dead) return giveOrder("");
    const auto& players = Tess::BCS->playersInfo;
    const auto fallen =
        std::ranges::find_if(players, [](const PlayerInfo& row) { return row.ps && row.ps->presence() == Presence::dead; });
    giveOrder(fallen == players.end() ? Localize::T("Hold out until the wave is beaten")
                                      : formatText(Localize::T("{0} has fallen: run there to help"), fallen->Name));
}

void Survival::markFallen() {
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (row.ps && row.ps->presence() == Presence::dead) SurvivalRespawnScript::mark(*row.ps);
    }
}

// The siege is lost once the last player falls in a wave, unless a player without a connection may come back.
bool Survival::returnsByItself() const {
    return state() != wave || !Tess::BCS->placesOfLiving().empty() || Tess::BCS->mayComeBack();
}

bool Survival::waitsForMaster() const {
    constexpr float longestHunt = 60;    // seconds for one monster; a changed master could hide it
    if (state_.isRefused()) return true;
    if (state() == wave) return Pawn::livingMonsters().empty() || gameTime() > movedOnAt_ + longestHunt;
    return state() != end && state_.secondsLeft() < 0 && !awaitsFallen();
}

// Monsters of the last wave may kill all players in the pause. The next wave waits until the first one is back.
bool Survival::awaitsFallen() const {
    constexpr float longestAway = 30;    // seconds
    return Tess::BCS->placesOfLiving().empty() && gameTime() < livingAt_ + longestAway;
}

// Master

void Survival::run() {
    if (state() == wave) return runWave();
    if (state() == end || state_.secondsLeft() > 0) return;
    if (state() == prewave) return awaitsFallen() ? void() : beginWave();
    beginPause(state() == endwave ? usualPause : firstPause);
}

void Survival::beginPause(float seconds) {
    if (survivalWaveNum > maxWave) return state_.publish(end, 0);
    // Hides the room after the first wave, since late joiners could only watch.
    if (Ref<NetworkRoom> room = realtime().room(); room && survivalWaveNum > 1) room->setVisible(false);
    for (const PlayerInfo& row : List(Tess::BCS->playersInfo)) {    // a copy, since new weapons build the table anew
        if (row.ps) row.ps->RestoreInventory();
    }
    state_.publish(prewave, seconds, PublishedState::none, {{"wave", survivalWaveNum}});
}

void Survival::beginWave() {
    selectedMonsters.clear();
    nextSpawn_ = 0;
    state_.publish(wave, 0, PublishedState::none, {{"wave", survivalWaveNum}});
}

void Survival::endWave() { state_.publish(endwave, respite, PublishedState::none, {{"wave", survivalWaveNum + 1}}); }

void Survival::runWave() {
    constexpr float step = 0.5f;    // seconds
    if (gameTime() < nextStep_) return;
    nextStep_ = gameTime() + step;
    if (selectedMonsters.empty()) {    // the wave has just begun, or this client has just become the master
        selectedMonsters = selectMonsters(Tess::OH->monsterKinds, survivalWaveNum);
        total_ = numMonsters(selectedMonsters);
        cap_ = mostMonsters(selectedMonsters);
    }
    // Players without a connection don't count.
    const int players = Tess::BCS->count().playing;
    if (players == 0) return;
    if (Tess::BCS->placesOfLiving().empty()) {
        constexpr float onTheirWay = 2;    // seconds until a returning master has the avatars of all others
        const float wait = Tess::BCS->mayComeBack() ? PlayersTable::patience : onTheirWay;
        if (gameTime() - livingAt_ >= wait) state_.publish(end, 0);
        return;
    }

    const auto number = static_cast<float>(players);
    const float share = randomFloat(0.7f * number, number);
    const int enough = static_cast<int>(std::ceil(share * static_cast<float>(total_)));
    const int most = static_cast<int>(std::ceil(share * static_cast<float>(cap_)));
    if (survivalKilledMonsters >= enough) return endWave();
    const int alive = static_cast<int>(Pawn::livingMonsters().size());
    if (alive < most && alive / players < maxMonstersPerPlayer && gameTime() >= nextSpawn_) spawn(players);
}

void Survival::spawn(int players) {
    nextSpawn_ = gameTime() + spawnDelay / static_cast<float>(players);
    const std::string kind = nextMonster(selectedMonsters);
    const std::optional<Vector3> place = anyMonsterPlace();
    if (!kind.empty() && place) Tess::BCS->NO->SpawnMonster(kind, *place, static_cast<float>(randomInt(0, 360)));
}

}
