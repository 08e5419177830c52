#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"

#include <algorithm>

// The time, the score, the kills and the deaths that a client may have missed. Its own hub asks the other members for them
// and judges the answers.
namespace tess {

namespace {

constexpr const char* endKey = "final";    // room property
constexpr int mostScore = 2000;            // more than one kill for each second of the longest battle
constexpr int clocksDiffer = 10;           // seconds

// Scores and the time left travel among the records of avatars, whose numbers are positive.
int numberOf(size_t team) { return -1 - static_cast<int>(team); }
constexpr int clockNumber = -5;

// Accepts some seconds more than the longest battle, since the members' clocks differ.
float checkedTime(float seconds) {
    if (seconds >= 0 && seconds <= static_cast<float>(Tess::BCS->longestTime() + 5)) return seconds;
    throw std::invalid_argument("an impossible time");
}

int clockAfter(float secondsLeft) { return roundedToInt(realTime() + checkedTime(secondsLeft)); }

}

// Time and scores

void NetworkObjectScript::CatchUp() {
    if (!isMaster()) GetMissionState();
    isBehind_ = inRoom();
    behindSince_ = realTime();
    asked_ = 0;
    if (isBehind_) askForMissed();
}

// Members ask the master. A master who joined while the former one was disconnected asks the members who joined before him.
void NetworkObjectScript::askForMissed() {
    nextAsk_ = realTime() + 1;
    const bool isOver = Tess::BCS->gameProcess == Battle::GameProcess::end;
    if (!isOver && !isMaster()) return SendMeGameParams();
    isBehind_ = false;
    constexpr int patience = 5;    // questions; a member who never answers may not have entered the battle
    if (isOver || isInformed_ || ++asked_ > patience) return;
    for (const Ref<NetworkPlayer>& player : realtime().players()) {
        if (player->number() >= realtime().player().number()) continue;
        isBehind_ = true;
        ask(player);
    }
}

bool NetworkObjectScript::isBehind() const { return isBehind_ || Tess::BCS->recount.isOpen || isStalled(); }

bool NetworkObjectScript::isStalled() const {
    constexpr float usualPause = 1;    // seconds between two records, on a bad line
    return realtime().players().size() > 1 && realTime() > heardAt_ + usualPause;
}

void NetworkObjectScript::SendMeGameParams() {
    if (!isMaster()) ask(To::master);
}

void NetworkObjectScript::ask(const CallTarget& member) {
    askedAt_ = realTime();
    tellRoom(member, "_SendMeGameParams");
}

void NetworkObjectScript::_SendMeGameParams(const CallInfo& info) {
    const Battle& battle = *Tess::BCS;
    const bool knows = info.sender->isMaster() ? realtime().player().number() < info.sender->number()
                                               : isMaster() && !(battle.NO && battle.NO->isBehind_);
    if (!knows) return;
    using GameProcess = Battle::GameProcess;
    if (battle.gameProcess == GameProcess::restart) return;    // the sender asks again
    // A player who comes back after the end is told that no time is left. The clock runs while the master chooses his side.
    const bool isOver = battle.gameProcess == GameProcess::end;
    const float left = isOver ? 0 : static_cast<float>(battle.gameEndTime) - realTime();
    if (!isOver && left < 1) return;    // the sender asks again after the end
    if (!isOver && battle.gameProcess != GameProcess::game && battle.gameProcess != GameProcess::start) {
        logError("bad time");
        return;
    }
    const List<int>& score = battle.teamScore;
    if (battle.gameTypeController)
        battle.gameTypeController->tellMissed(*info.sender);    // before the answer that ends his CatchUp()
    if (battle.gameMode == GameMode::teams)
        tellRoom(info.sender, "_SendGameParams_Teams", score[0], score[1], score[2], score[3], left);
    else
        tellRoom(info.sender, "_SendGameParams", left);
}

// A client that has been told the time and the score once knows them itself, and begins each round by its own clock. After a
// reconnect it has a new hub.
void NetworkObjectScript::takeTime(float secondsLeft) {
    const int end = clockAfter(secondsLeft);
    if (std::exchange(clockStart_, Tess::BCS->gameStartTime) != Tess::BCS->gameStartTime) secondsAdded_ = 0;
    const int added = end - (Tess::BCS->gameEndTime - secondsAdded_);
    if (!isInformed_ || std::abs(added) <= clocksDiffer) {
        Tess::BCS->gameEndTime = end;
        secondsAdded_ = isInformed_ ? added : 0;
    }
    if (!isInformed_) followClocks();
    isInformed_ = true;
    // The master had heard of all points before the question, but his answer may lack a later one.
    isBehind_ = Tess::BCS->scoredAt > askedAt_;
}

void NetworkObjectScript::_SendGameParams_Teams(int red, int blue, int green, int yellow, float secondsLeft,
                                                const CallInfo& info) {
    if (!isAnswered(info)) return;
    const int enough = rules().enoughPoints();    // ends the battle
    const int most = enough && secondsLeft > 0 ? enough - 1 : mostScore;
    for (int score : {red, blue, green, yellow}) {
        if (score < 0 || score > most) throw std::invalid_argument("an impossible score");
    }
    const List<int> told{red, blue, green, yellow};
    if (isInformed_)
        correctScore(told);
    else
        addPoints(MissedPoints::between(Tess::BCS->teamScore, told));
    followMembers();
    takeTime(secondsLeft);
}

void NetworkObjectScript::_SendGameParams(float secondsLeft, const CallInfo& info) {
    if (isAnswered(info)) takeTime(secondsLeft);
}

// Times and scores from other members count only while this client waits for them.
bool NetworkObjectScript::isAwaited(const CallInfo& info) const {
    const Ref<NetworkObjectScript> own = Tess::BCS->NO;
    return isAnswer(info) && (!own || !inRoom() || realTime() < own->askedAt_ + delays::longestStall);
}

// The answer comes through the hub of the member who has asked.
bool NetworkObjectScript::isAnswered(const CallInfo& info) const { return view().isMine() && isAwaited(info); }

// Only the master answers, except that a master who joined late is answered by other members.
bool NetworkObjectScript::isAnswer(const CallInfo& info) const {
    return info.sender && (info.sender->isMaster() || (isMaster() && isBehind_));
}

// The master tells his decisions to all members, and repeats them only to those who ask.
bool NetworkObjectScript::isDecision(const CallInfo& info) const {
    return !inRoom() || (info.isForAll ? isAnswer(info) : isAwaited(info));
}

// Kills and deaths

Recount::Counts NetworkObjectScript::countDeeds() {
    Recount::Counts all;
    for (const Ref<PlayerScript>& avatar : world().all<PlayerScript>())
        all[avatar->onlineId] = {avatar->frags, avatar->deadTimes, avatar->Infected};
    return all;
}

// Nothing is missed as long as there is no avatar from before this client's time.
void NetworkObjectScript::AskForRecords() {
    const std::vector<Ref<PlayerScript>> avatars = world().all<PlayerScript>();
    if (std::ranges::any_of(avatars, [](const Ref<PlayerScript>& each) { return each->view()->wasHereFirst(); })) askAll();
}

void NetworkObjectScript::askAll() {
    toldEnds_.clear();
    recordsUntil_ = realTime() + delays::longestSilence;    // a member whose line is lost doesn't answer
    Tess::BCS->recount.ask(countDeeds(), realtime().player().number());
    tellRoom(To::allInOrder, "_AskForRecords");
}

void NetworkObjectScript::_AskForRecords(const CallInfo& info) {
    Battle& battle = *Tess::BCS;
    if (info.sender->isLocal()) {
        recordsUntil_ = realTime() + delays::longestSilence;
        missedPoints_.ask(battle.teamScore);
        return battle.recount.reachRoom();
    }
    std::vector<int> records;
    for (const auto& [avatar, deeds] : countDeeds())
        records.insert(records.end(), {avatar, deeds.kills, deeds.deaths, deeds.infected});
    for (size_t team = 0; team < battle.teamScore.size(); ++team)
        records.insert(records.end(), {numberOf(team), battle.teamScore[team], 0, 0});
    const int left = battle.gameEndTime - static_cast<int>(realTime());
    if (battle.gameProcess == Battle::GameProcess::game && left > 0 && left <= mostScore)
        records.insert(records.end(), {clockNumber, left, 0, 0});
    tellRoom(info.sender, "_TellRecords", records, !battle.recount.isOpen && !battle.isReconnecting);
}

void NetworkObjectScript::_TellRecords(const std::vector<int>& records, bool isSure, const CallInfo& info) {
    if (!info.sender || !view().isMine() || !Tess::BCS->recount.isOpen) return;
    const bool areOthersHere = realtime().players().size() > 2;    // who tell the truth about the sender's own avatars
    Recount::Counts told;
    List<int> scores(Tess::BCS->teamScore.size());
    for (size_t i = 0; i + 3 < records.size(); i += 4) {
        for (size_t number = i + 1; number < i + 4; ++number) {
            if (records[number] < 0 || records[number] > mostScore) throw std::invalid_argument("impossible kills");
        }
        for (size_t team = 0; team < scores.size(); ++team) {
            if (records[i] == numberOf(team)) scores[team] = records[i + 1];
        }
        if (records[i] == clockNumber && isSure)
            toldEnds_[info.sender->number()] = static_cast<int>(realTime()) + records[i + 1];
        const Ref<PlayerScript> avatar = PlayerScript::FromId(records[i]);
        if (avatar && (!areOthersHere || avatar->view()->player() != info.sender))
            told[avatar->onlineId] = {records[i + 1], records[i + 2], records[i + 3]};
    }
    followClocks();
    if (isSure && Tess::BCS->gameMode == GameMode::teams) {
        missedPoints_.hear(info.sender->number(), scores);
        followMembers();
    }
    const Ref<NetworkPlayer> master = realtime().room()->master();
    Recount& recount = Tess::BCS->recount;
    for (const auto& [id, missed] : recount.hear(info.sender->number(), isSure, told, master ? master->number() : 0)) {
        const Ref<PlayerScript> avatar = PlayerScript::FromId(id);
        if (missed == Deeds()) continue;
        avatar->frags += missed.kills;
        avatar->deadTimes += missed.deaths;
        avatar->Infected += missed.infected;
        avatar->SynhronizePlayer();
    }
    recount.isOpen = recount.isOpen && recount.answers() + 1 < realtime().players().size();
}

void NetworkObjectScript::followMembers() {
    addPoints(missedPoints_.byMembers(static_cast<int>(realtime().players().size()) - 1));
}

// A client believes the first answer of the master about the time. The other members know whether it was true. Of two words,
// the later end counts, so nobody is sent away from a battle that goes on. Clocks that were asked for in the last round don't count.
void NetworkObjectScript::followClocks() {
    if (recordsUntil_ < Tess::BCS->clockRestartedAt + static_cast<float>(delays::longestSilence)) return;
    const size_t others = realtime().players().size() - 1;
    if (others < 2 || 2 * toldEnds_.size() <= others) return;
    std::vector<int> ends;
    for (const auto& [member, end] : toldEnds_) ends.push_back(end);
    std::ranges::sort(ends);
    const int end = ends[ends.size() / 2];
    if (std::abs(end - Tess::BCS->gameEndTime) > clocksDiffer) Tess::BCS->gameEndTime = end;
}

void NetworkObjectScript::addPoints(const List<int>& added) {
    for (size_t team = 0; team < added.size(); ++team) Tess::BCS->teamScore[team] += added[team];
    missedPoints_.add(added);
}

void NetworkObjectScript::_SendMissionParams(float goneTime, const CallInfo& info) {
    const float gone = checkedTime(goneTime);
    const Ref<NetworkObjectScript> own = Tess::BCS->NO;
    if (isAwaited(info) && !(own && own->isInformed_)) Tess::BCS->MissionSetParams(gone);
}

void NetworkObjectScript::_ChangeTeamScore(int delta, int team, const CallInfo& info) {
    if (team == -1) return;
    if (inRoom()) {
        // A client that has just come back doesn't know yet who holds the points. It will be told the whole score. A changed
        // master may leave it without an answer.
        const Ref<NetworkObjectScript> own = Tess::BCS->NO;
        const bool isNew =
            own && own->isBehind_ && !own->isInformed_ && realTime() < own->behindSince_ + delays::longestStall;
        const bool isJudged = !info.sender->isLocal() && !isNew;
        const bool isPossible = delta == 1 && !rules().traits().scoresByKills && (!isJudged || rules().takeScore(team));
        if (!isPossible) throw std::invalid_argument("an impossible score");
        constexpr double shortestBattle = 100;    // seconds until one side has enough points
        const int enough = rules().enoughPoints();
        const double worth = enough ? std::max(1.0, shortestBattle / enough) : 1;
        if (!scores_.take(worth, realtime().time())) throw std::invalid_argument("points that come too quickly");
    }
    for (int point = 0; point < delta; ++point) Tess::BCS->score(team);
}

// The end

// A client that comes back after the end hears the calls of the others, too.
void NetworkObjectScript::tellEnd() {
    if (!inRoom()) return;
    tellRoom(To::allBuffered, "_TellFinalScore", std::vector<int>(Tess::BCS->teamScore));
    if (isMaster() && !knowsEnd()) realtime().room()->set({{endKey, true}});
}

bool NetworkObjectScript::knowsEnd() const { return inRoom() && realtime().room()->properties.contains(endKey); }

// A changed client can say in a new room that its battle is over, so this holds only for as long as the members' clocks differ.
bool NetworkObjectScript::isEnding() const { return knowsEnd() && realTime() < goesOnAt_ + clocksDiffer; }

void NetworkObjectScript::_TellFinalScore(const std::vector<int>& score, const CallInfo&) {
    if (score.size() == Tess::BCS->teamScore.size() && !finalScore_) finalScore_ = score;
    if (isOver() && Tess::BCS->NO) Tess::BCS->NO->settleScore();
}

// The last point can reach some clients before their end, and others after it.
void NetworkObjectScript::settleScore() {
    std::vector<List<int>> all;
    List<int> ofMaster = Tess::BCS->teamScore;
    for (const Ref<NetworkObjectScript>& hub : world().all<NetworkObjectScript>()) {
        if (!hub->finalScore_) continue;
        all.push_back(*hub->finalScore_);
        if (hub->view().player() && hub->view().player()->isMaster()) ofMaster = *hub->finalScore_;
    }
    if (const std::optional<List<int>> score = MissedPoints::ofMost(all))
        Tess::BCS->teamScore = *score;
    else
        followMaster(ofMaster);
}

// The master tells a score that differs from this one. One of both clients has missed a point, and the other members know
// which.
void NetworkObjectScript::correctScore(const List<int>& told) {
    if (told == Tess::BCS->teamScore) return;
    if (realtime().players().size() <= 2)
        followMaster(told);
    else if (!Tess::BCS->recount.isOpen)
        askAll();
}

// Where no other members can decide, the master corrects a few points: some after a stall, and otherwise only the last one
// of each side, which may still have been on its way.
void NetworkObjectScript::followMaster(const List<int>& told) {
    const Battle& battle = *Tess::BCS;
    const auto isRecent = [](float moment) { return realTime() < moment + static_cast<float>(delays::longestSilence); };
    const int most = std::clamp(rules().enoughPoints() / 5, 2, 5);
    const int missable = isRecent(stalledAt_) ? most : isRecent(battle.scoredAt) ? 1 : 0;
    // In a duel, this client is the first to know of each kill that the other side makes.
    const bool knowsLosses =
        rules().traits().scoresByKills && realtime().players().size() <= 2 && battle.ps && !battle.ps->dead;
    const int own = battle.ps ? battle.ps->team : -1;
    const List<int> missed = MissedPoints::between(battle.teamScore, told);
    for (size_t side = 0; side < missed.size(); ++side) {
        const int lost = static_cast<int>(side) == own ? -missed[side] : missed[side];
        if (std::abs(missed[side]) > missable || (knowsLosses && lost > 0)) return;
    }
    addPoints(missedPoints_.byMaster(battle.teamScore, told, most));
}

}
