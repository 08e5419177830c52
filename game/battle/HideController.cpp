#include "game/battle/HideController.h"

#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/battle/Intermission.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/mapobjects/GasDamageScript.h"
#include "game/mapobjects/LukeExit.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/referee/delays.h"
#include "game/rules/BattleListener.h"
#include "game/server/ServerScript.h"
#include "game/weapons/WeaponWorld.h"

#include <algorithm>

// The part of the infection that runs on every client. HideController_master.cpp has the master's decisions.
namespace tess {

using GameProcess = Battle::GameProcess;

void HideController::describe(Describe<HideController>& rules) {
    rules.field("iventNum", &HideController::_eventNum)
        .field("round", &HideController::round_)
        .method("state", &HideController::state)
        .method("winner", &HideController::winner)
        .method("SetCountFinishSession", &HideController::SetCountFinishSession)
        .method("CMD_showinfo", &HideController::CMD_showinfo)
        .method("CMD_losewin", &HideController::CMD_losewin);
}

BattleControllerScript& HideController::battle() const { return *get<BattleControllerScript>(); }

const HideConfigObject& HideController::config() const {
    static const HideConfigObject usual;
    const Asset<HideConfigObject> own = battle().getGameTypeConfig().as<HideConfigObject>();
    return own ? *own : usual;
}

const HideConfigObject::Ivents& HideController::event() const {
    static const HideConfigObject::Ivents usual;
    const auto& events = config().events;
    return static_cast<size_t>(_eventNum) < events.size() ? events[static_cast<size_t>(_eventNum)] : usual;
}

void HideController::Initialize() {
    TeamControllerBase::Initialize();
    _canRespawn = false;
    pause_ = get<Intermission>();
    Lukes = world().all<LukeExit>();
    respWeapons = world().tagged("RespWeapons");
}

// Rules for avatars

bool HideController::countsShots() const { return TeamControllerBase::countsShots() && event().takeAwayAmmo; }

float HideController::healthFactor(int team) const {
    return static_cast<float>(team == 0 ? event().mulHPZombie : event().mulHPPeople);
}

// A human who was caught comes back as a zombie. A bot that began the hunt as a zombie comes back once, too.
std::optional<int> HideController::teamOfNextLife(const Pawn& dead) const {
    if (!isRunning() || !event().canRespawn) return {};
    const Ref<PlayerScript> bot = dead.bot ? dead.get<PlayerScript>() : nullptr;
    const bool returns = dead.team == 1 || (bot && bot->deadTimes == 1);
    return returns ? std::optional(0) : std::nullopt;
}

// Bots come before a hunt. If members could bring in new ones at any time, the people would never be gone. A stall can delay the
// news of a bot, and returning members still have their bots.
void HideController::PlayerSpawned(PlayerScript& avatar) {
    const bool isNewBot = avatar.bot && !avatar.runsHere() && !avatar.view()->wasHereFirst();
    if (!isNewBot || !isRunning()) return;
    const Ref<PlayerScript> owner = PlayerScript::OfPlayer(avatar.view()->player());
    const double huntedFor = config().RoundDelay - published_.secondsLeft();
    if (huntedFor > delays::roundTrip + (owner ? owner->lateness() : 0)) destroy(avatar.object());
}

// Entering

void HideController::BeginGame() {
    EnterGame(1);
    huntIsDueSince_ = metAt_ = gameTime();
    plays_ = bool(realtime().room());
    if (!plays_) return;
    const Table& room = realtime().room()->properties;
    published_.read(room, [this](int next, float seconds) { return ruleOf(next, seconds); });
    noteStart(room);
    round_ = room["round"].as<int>(0);
    _eventNum = eventIn(room);
    if (isOver()) reported_ = round_;
    if (isRunning() || isOver()) joinLate();
}

void HideController::joinLate() {
    const Ref<PlayerScript> avatar = battle().ps;
    if (!avatar) return;
    if (const int team = static_cast<int>(event().enterStartTeam); isRunning() && team >= 0)
        return avatar->SendSetTeam(team, false, false, true, false);
    battle().isWaiting = true;
    avatar->Spectator(false);
}

// News of the room

void HideController::UpdateState(const Table& room) {
    if (!plays_ || battle().gameProcess == GameProcess::end) return;
    const bool isNewState = published_.read(room, [this](int next, float seconds) { return ruleOf(next, seconds); });
    if (published_.isRefused()) return;
    noteStart(room);
    // The event and the round can't change during a hunt. A returning client may have missed their change.
    const bool hasMissed = published_.isBack();
    if (!isRunning() || isNewState || hasMissed) _eventNum = eventIn(room);
    counterInfected = room["counter"].as<std::map<int32_t, int32_t>>({});
    constexpr float shortestRound = 8;    // seconds, after a stall
    if (const int round = room["round"].as<int>(0);
        round != round_ && (state() <= spawnAndMutate || hasMissed) && gameTime() > roundBeganAt_ + shortestRound) {
        const bool isNext = std::exchange(isRoundDue_, false) && round == round_ + 1;
        if (!isNext && !hasMissed) {
            logWarning(formatText("round {0} follows round {1}", round, round_));
            skipsRounds_ = true;
        }
        round_ = round;
        roundBeganAt_ = gameTime();
        newRound();
    }
    isRoundDue_ |= state() > spawnAndMutate;
    if (!isNewState) return;
    if (isRunning() && battle().ps && !battle().ps->isZombie())
        tellBattle(&BattleListener::message, _eventNum == superHuman ? Localize::ui_hero : Localize::theyeatyou, 5.f);
    if (isOver()) endRound();
}

// The master may count other people than this client, which may have just come.
int HideController::eventIn(const Table& room) const {
    constexpr int most = 40;    // people
    const int event = room["iventNum"].as<int>(standard);
    for (int people = 0; people <= most; ++people) {
        if (event == eventFor(people)) return event;
    }
    return standard;
}

// Each round gives one point, at its end.
bool HideController::takeScore(int) { return mayEnd() && std::exchange(scored_, round_) != round_; }

// A hunt goes on while both sides live. The news of the last death reaches all clients before the end, but a bot can be back by then.
bool HideController::mayEnd() const {
    const PlayersTable::Count count = battle().count();
    const bool isSideGone =
        count.living[0] == 0 || count.living[1] == 0 || gameTime() < sideGoneAt_ + PublishedState::lateness;
    const bool isTime = published_.secondsLeft() < PublishedState::lateness;
    return isRunning() && (isTime || isSideGone || calledOff_ == round_);
}

bool HideController::hasZombie() const {
    return std::ranges::any_of(battle().playersInfo, [](const PlayerInfo& row) { return row.ps && row.ps->team == 0; });
}

// The pauses have their full length.
PublishedState::Rule HideController::ruleOf(int next, float seconds) const {
    const float lateness = PublishedState::lateness, pause = pauseAfterRound();
    const bool isTime = published_.secondsLeft() < lateness;
    switch (next) {
    case delayBefore: return {0, isRunning() ? mayEnd() : isTime};
    case spawnAndMutate:
        return {config().preRoundDelay, state() == delayBefore && seconds > config().preRoundDelay - lateness};
    case playRoundTillEnd: return {config().RoundDelay, state() == spawnAndMutate && isTime && hasZombie()};
    case end: return {0, mayEnd()};
    case nextMap:
        if (!hasPlayedLong(lateness)) return {pause, false};
        [[fallthrough]];
    default: return {pause, mayEnd() || (state() == end && seconds > pause - lateness)};
    }
}

void HideController::becameMaster() {
    published_.confirm({{"round", round_}, {"iventNum", _eventNum}});
    if (!lacksWeapons()) return;
    DestroyAmmoAndWeapon(true, true);
    SpawnRandom();
    if (_eventNum != standard) DestroyAmmoAndWeapon(round_ > 1, false);
}

void HideController::newRound() {
    battle().isWaiting = false;
    guns_.forget();
    // This news has one place in the order of the room, so all clients begin to count anew at the same kill.
    battle().recount.isOpen = false;
    for (const Ref<PlayerScript>& avatar : world().all<PlayerScript>()) avatar->RefreshStats();
    battle().restartClock();
    for (const Ref<GasDamageScript>& cloud : world().all<GasDamageScript>()) {
        if (!cloud->notDestroy) destroy(cloud->object().root());
    }
    pause_->RespPlayer();
    pause_->EndReloadRound();
}

void HideController::endRound() {
    settle(winner());
    if (state() != end) startRoutine(Co_reload());
}

// Each client reports a round to the game server exactly once, also when the master changes.
void HideController::settle(int winner) {
    if (std::exchange(reported_, round_) == round_) return;
    if (Tess::SS) Tess::SS->SendStatCount("clHideRound", winner);
    if (count_.escaped > 0) tellBattle(&BattleListener::message, Localize::player_escaped, 5.f);
    const auto side = static_cast<size_t>(winner);
    if (Tess::ASS4 && side < Tess::ASS4->winerSounds.size() && battle().ps)
        Tess::PlayClipAtPoint(Tess::ASS4->winerSounds[side], battle().ps->transform().position(), 1, 1);
    pause_->CalculatePlayerStat(winner);
}

// The pause after a round is shorter than some gaps in a line, so a returning client may find the next round or the next map.
void HideController::settleMissedRound() {
    constexpr float shownFor = 5;    // seconds
    const Table& room = realtime().room()->properties;
    const bool hasEnded = room[endedKey].as<int>(0) >= round_, isPause = published_.stateIn(room) >= end;
    if (!plays_ || !battle().ps || !hasEnded || reported_ == round_) return;
    settle(room[winnerKey].as<int>(0) == 0 ? 0 : 1);
    if (isPause || !pause_->EndGameStats) return;
    const std::string text = Localize::T("The round has ended without you. It brings you {0} coins");
    tellBattle(&BattleListener::message, formatText(text, pause_->EndGameStats->NewDeltaDollar), shownFor);
}

Routine HideController::Co_reload() {
    constexpr float bannerShown = 3;    // seconds
    const int round = round_;
    co_await seconds(bannerShown);
    if (round == round_) pause_->BeginReloadRound(winner());
}

void HideController::update() {
    if (battle().isReconnecting) {
        constexpr float onTheirWay = 2;    // seconds until a returning master has the avatars of all others
        bothLivedAt_ = gameTime();
        nextCheck_ = gameTime() + onTheirWay;
    }
    if (!plays_ || !realtime().room() || battle().gameProcess == GameProcess::end) return;
    if (published_.isRefused()) UpdateState(realtime().room()->properties);
    count_ = battle().count();
    guns_.look();
    const bool isSideGone = GetCountZombies() == 0 || countPeople() == 0;
    if (!isSideGone) bothLivedAt_ = gameTime();
    if (isSideGone && isRunning()) sideGoneAt_ = gameTime();
    if (isRunning() || isOver() || count_.playing < 2 || battle().isReconnecting) huntIsDueSince_ = gameTime();
    const bool isAmongFriends = realtime().room()->properties.contains("pw");
    if (count_.playing > 1 || realtime().players().size() < 2 || isAmongFriends || battle().isReconnecting)
        metAt_ = gameTime();
    const bool waits = state() == PublishedState::none || state() == delayBefore;    // waits for players
    tellBattle(&BattleListener::timeLeft,
               waits ? BattleListener::notBegun : std::max(0, static_cast<int>(published_.secondsLeft())));
    markHatch();
    if (realtime().player().isMaster())
        decide();
    else
        watchForEnd();
}

bool HideController::waitsForMaster() const {
    if (!plays_ || battle().gameProcess == GameProcess::end) return false;
    if (published_.isRefused()) return true;
    if (lacksWeapons()) return true;
    // A changed master could let the time before the hunt run again and again.
    constexpr float gathering = 20;    // seconds
    if (gameTime() > huntIsDueSince_ + gathering + config().preRoundDelay) return true;
    if (gameTime() > metAt_ + gathering) return true;    // accounts without a game could keep a player to themselves
    if (isRunning()) return hasEnded();
    const bool gathers = state() == PublishedState::none || state() == delayBefore;
    return gathers ? count_.playing > 1 : published_.secondsLeft() < 0;
}

Ref<LukeExit> HideController::openHatch() const {
    const auto open = std::ranges::find(Lukes, LukeExit::open, [](const Ref<LukeExit>& hatch) { return hatch->state; });
    return open == Lukes.end() ? nullptr : *open;
}

// Humans see where an open hatch is. Zombies have marks of their own.
void HideController::markHatch() {
    const Ref<PlayerScript> own = battle().ps;
    const Ref<LukeExit> hatch = isRunning() && own && !own->dead && !own->isZombie() ? openHatch() : nullptr;
    if (!hatch && !marksHatch_) return;
    marksHatch_ = bool(hatch);
    std::vector<Vector3> places;
    if (hatch) places.push_back(hatch->transform().position() + up * 2.0f);
    tellBattle(&BattleListener::placesMarked, places);
}

// If the master doesn't end a finished round within 10 s, this client votes for its end.
void HideController::watchForEnd() {
    constexpr float patience = 10;    // seconds
    if (!isRunning() || !hasEnded()) stuckSince_ = gameTime();
    if (gameTime() - stuckSince_ < patience) return;
    stuckSince_ = gameTime();
    battle().NO->SetCountFinishSession(static_cast<int16_t>(winnerNow()));
}

}
