#include "game/net/NetworkObjectScript.h"

#include "engine/base/Clock.h"
#include "engine/net/Realtime.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/RoundEnd.h"
#include "game/player/PlayerScript.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

// The hub, with its operations on rounds and the mode.
namespace tess {

namespace {

// The messages that SendNetMessage() may send to the mode.
constexpr std::string_view netMessages[] = {"BombPlanted"};

std::string textOf(int roundEnd) {
    switch (roundEnd) {
    case redHasWon:
    case blueHasWon: {
        const std::string winner = roundEnd == redHasWon ? Localize::BCS_red_win : Localize::BCS_blue_win;
        const std::string reason = rules().reasonOfRoundEnd(roundEnd);
        return reason.empty() ? winner : reason + ". " + winner;
    }
    case masterHasLeft: return Localize::T("The host has left. The round begins again");
    case bombIsGone: return Localize::T("The bomb is gone. The round begins again");
    default:
        return Tess::BCS->placesOfLiving().empty() ? Localize::BCS_endGame_noSuvivours
                                                   : Localize::T("Nobody has won. The round begins again");
    }
}

}

void NetworkObjectScript::describe(Describe<NetworkObjectScript>& hub) {
    hub.field("worldChangesLoaded", &NetworkObjectScript::worldChangesLoaded)
        .method("ChangeTeamScore", &NetworkObjectScript::ChangeTeamScore)
        .method("RoundRestart", &NetworkObjectScript::RoundRestart)
        .method("SpawnMonster", &NetworkObjectScript::SpawnMonster)
        .method("RequestToRespawnTransport", &NetworkObjectScript::RequestToRespawnTransport)
        .method("KickPlayer", &NetworkObjectScript::KickPlayer)
        .method("BanPlayer", &NetworkObjectScript::BanPlayer)
        .remote("CreateLaser", &NetworkObjectScript::_CreateLaser, From::master);
// A member's calls go through his own hub. From::owner is any member through his hub, From::master only the master.
#define RECEIVER(name, from) hub.remote(#name, &NetworkObjectScript::name, From::from)
#define RECEIVER_FOR_ALL(name, from) hub.remoteForAll(#name, &NetworkObjectScript::name, From::from)
    RECEIVER(_SendMeGameParams, owner);
    RECEIVER(_AskForSide, owner);
    RECEIVER(_AskForRecords, owner);
    RECEIVER(_TellRecords, anyone);
    RECEIVER(_SendGameParams_Teams, anyone);
    RECEIVER(_SendGameParams, anyone);
    RECEIVER(_SendMissionParams, master);
    RECEIVER_FOR_ALL(_ChangeTeamScore, master);
    RECEIVER_FOR_ALL(_TellFinalScore, owner);
    RECEIVER(_RoundRestart, master);
    RECEIVER(_SendNetMessage, owner);
    RECEIVER(_SynhronizePlayers, owner);
    RECEIVER(_SetNewSecondaryMaster, owner);
    RECEIVER(_SetCountFinishSession, owner);
    RECEIVER(_SendClanWarEnd, owner);
    RECEIVER(_BanPlayer, owner);
    RECEIVER_FOR_ALL(_AskFlagState, owner);
    RECEIVER(_ChangeFlagState, owner);
    RECEIVER(_PlaceFlag, owner);
    RECEIVER_FOR_ALL(_FlagCaptured, master);
    RECEIVER_FOR_ALL(_AskForPoint, owner);
    RECEIVER(_ChangeDominatingPointState, owner);
    RECEIVER(_RequestToRespawnMonster, owner);
    RECEIVER(_MonsterAlifeYet, master);
    RECEIVER(_OrderToCreateMonster, master);
    RECEIVER(_MonsterDead, owner);
    RECEIVER(_MakeBot, master);
    RECEIVER(_RequestToRespawnTransport, owner);
    RECEIVER(_OrderToCreateTransport, owner);
    RECEIVER(_TransportAlifeYet, master);
    RECEIVER(_TransportDead, owner);
    RECEIVER_FOR_ALL(_ChangeItemState, owner);
    RECEIVER(_ResetItems, master);
    RECEIVER(_SetAAParameters, owner);
    RECEIVER(_NetDestroy, owner);
#undef RECEIVER_FOR_ALL
#undef RECEIVER
}

void NetworkObjectScript::start() {
    if (!view().isMine()) return;
    stalledAt_ = realTime();    // while it was away, it has missed what others have asked for
    if (Tess::BCS) Tess::BCS->NO = *this;
    if (Tess::WHS) Tess::WHS->hub = *this;
    takeMapChanges();
}

void NetworkObjectScript::update() {
    if (!knowsEnd()) goesOnAt_ = realTime();
    if (isBehind_ && realTime() >= nextAsk_) askForMissed();
    if (view().isMine() && realTime() > recordsUntil_) Tess::BCS->recount.isOpen = false;
    // A master could be silent on purpose, so that the others forgive him what they forgive after a stall of their own line.
    constexpr double longestPause = 1.4;    // seconds between two answers of the relay
    if (view().isMine() && inRoom() && realtime().silence() > longestPause) stalledAt_ = realTime();
    if (view().isMine()) keepMapChanges();
    if (waintingForMap != 2 || !view().isMine() || !(realtime().connected() || realtime().offlineMode())) return;
    worldChangesLoaded = true;
    waintingForMap = 0;
}

bool NetworkObjectScript::inRoom() { return static_cast<bool>(realtime().room()); }
bool NetworkObjectScript::isMaster() { return !inRoom() || realtime().player().isMaster(); }
bool NetworkObjectScript::isOver() { return Tess::BCS && Tess::BCS->gameProcess == Battle::GameProcess::end; }

void NetworkObjectScript::tellMode(Name method, std::initializer_list<Value> arguments) {
    if (Tess::BCS && Tess::BCS->gameTypeController)
        Tess::BCS->gameTypeController->call(method, std::vector<Value>(arguments));
}

// The mode's state

void NetworkObjectScript::ChangeMissionState(const Table& state) {
    if (inRoom() && isMaster()) realtime().room()->set(state);
}

void NetworkObjectScript::UpdateState() {
    takeMapChanges();
    if (inRoom() && Tess::BCS->gameTypeController) Tess::BCS->gameTypeController->UpdateState(realtime().room()->properties);
}

// Only the master's hub carries the stream of the mode.
void NetworkObjectScript::stream(ViewStream& stream, const CallInfo& info) {
    if (!stream.isWriting() && Tess::BCS && Tess::BCS->NO) Tess::BCS->NO->heardAt_ = realTime();
    if (!Tess::BCS || !Tess::BCS->gameTypeController || !view().player() || !view().player()->isMaster()) return;
    if (!stream.isWriting() && stream.atEnd()) return;    // the sender has become the master since then
    Tess::BCS->gameTypeController->stream(stream, info);
}

// Rounds and the mode

void NetworkObjectScript::RoundRestart(int endFlag) {
    if (inRoom()) view().removeCalls();    // late joiners get only the call of the last round
    tell(To::allBuffered, "_RoundRestart", endFlag);
}

// Late joiners and returning players get old calls from the room's buffer. The round of an old call ended long ago.
void NetworkObjectScript::_RoundRestart(int endFlag, const CallInfo& info) {
    constexpr auto onItsWay = static_cast<int>(1000 * delays::longestSilence);    // milliseconds
    if (!Tess::BCS->gameTypeController || realtime().milliseconds() - info.time > onItsWay) return;
    const bool isOthers = info.sender && !info.sender->isLocal();
    if (isOthers && !(info.isForAll && rules().mayRestart()))
        throw std::invalid_argument("a new round before the last one is over");
    constexpr float shownFor = 10;    // seconds
    if (endFlag != warBegins) tellBattle(&BattleListener::message, textOf(endFlag), shownFor);
    tellMode("EndRoundAndRestart");
}

void NetworkObjectScript::_SendNetMessage(const std::string& message, const CallInfo&) {
    if (std::ranges::find(netMessages, message) == std::end(netMessages))
        throw std::invalid_argument("an unknown message " + message);
    tellMode(message);
}

void NetworkObjectScript::_SynhronizePlayers(const CallInfo&) {
    if (Tess::BCS->ps) Tess::BCS->ps->call("SynhronizePlayer");
}

void NetworkObjectScript::_SetNewSecondaryMaster(int16_t avatar, const CallInfo&) {
    Tess::BCS->secondaryMaster = avatar == Tess::BCS->playerId();
}

void NetworkObjectScript::_AskForSide(int16_t team, const CallInfo& info) {
    tellMode("SideAsked", {info.sender->number(), static_cast<int>(team)});
}

void NetworkObjectScript::_SetCountFinishSession(int16_t winner, const CallInfo& info) {
    tellMode("SetCountFinishSession", {info.view->id, winner});
}

}
