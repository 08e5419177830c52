#include "game/battle/CaptureTheFlagController.h"

#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/FlagScript.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/server/InventoryScript.h"

#include <algorithm>

namespace tess {

void CaptureTheFlagController::describe(Describe<CaptureTheFlagController>& rules) {
    rules.method("FlagCaptured", &CaptureTheFlagController::FlagCaptured);
}

void CaptureTheFlagController::Initialize() {
    TeamControllerBase::Initialize();
    flags.clear();
    for (const Ref<Object>& object : world().tagged("Flag")) {
        if (auto flag = object->get<FlagScript>()) flags.push_back(flag);
    }
    std::ranges::sort(flags, {}, [](const Ref<FlagScript>& flag) { return flag->team; });
}

// Players without a side get one at once.
void CaptureTheFlagController::BeginGame() { EnterGame(DetectTeam()); }

void CaptureTheFlagController::tellMissed(NetworkPlayer& player) {
    for (const Ref<FlagScript>& flag : flags) {
        const FlagStateStruct& now = flag->flagState;
        Tess::BCS->NO->ChangeFlagState(flag->team, now.state, now.playerCaptured, player);
        if (now.state == FlagState::dropped)
            Tess::BCS->NO->PlaceFlag(flag->team, flag->flag->transform().position(), gameTime() - now.droppedTime, player);
    }
}

bool CaptureTheFlagController::mayCarry(int flag, int player) const {
    return std::ranges::any_of(flags,
                               [&](const Ref<FlagScript>& each) { return each->team == flag && each->mayTake(player); });
}

bool CaptureTheFlagController::mayReturn(int flag, int player) const {
    return std::ranges::any_of(flags,
                               [&](const Ref<FlagScript>& each) { return each->team == flag && each->mayReturn(player); });
}

bool CaptureTheFlagController::mayDrop(int flag) {
    return std::ranges::any_of(flags, [&](const Ref<FlagScript>& each) { return each->team == flag && each->mayDrop(); });
}

bool CaptureTheFlagController::waitsForMaster() const {
    return std::ranges::any_of(flags, [](const Ref<FlagScript>& flag) { return flag->waitsForMaster(); });
}

void CaptureTheFlagController::FlagCaptured(int player, int team, int loser) {
    const auto lost = std::ranges::find(flags, loser, [](const Ref<FlagScript>& each) { return each->team; });
    if (team < 0 || lost == flags.end() || !(*lost)->takeHomecoming(player, team)) return;
    ++Tess::BCS->teamScore[team];
    if (player == Tess::BCS->playerId()) Tess::BCS->bonusCounters.add(BonusVariableType::capturedTheFlag);
    tellBattle(&BattleListener::messageOf, team, Localize::teamName[team] + ' ' + Localize::flag_has_been_captured, 4.f);
    const auto home = std::ranges::find(flags, team, [](const Ref<FlagScript>& each) { return each->team; });
    if (home != flags.end() && Tess::ASS3 && Tess::ASS3->flagCapturedEffect)
        copy(Tess::ASS3->flagCapturedEffect, (*home)->transform().position() + up * 2.0f);
}

void CaptureTheFlagController::update() {
    const Battle& battle = *Tess::BCS;
    if (battle.gameProcess != Battle::GameProcess::game) return;
    battle.showTimer();
    tellFlags();
    markPlaces();
    tellOrder();
    if (battle.isTimeOver()) finish();
}

void CaptureTheFlagController::tellFlags() {
    std::vector<Seen> now;
    for (const Ref<FlagScript>& flag : flags)
        now.push_back({static_cast<int>(flag->flagState.state), flag->flagState.playerCaptured});
    if (now == seen_) return;
    std::vector<std::string> places;
    for (size_t i = 0; i < flags.size(); ++i) {
        const Ref<PlayerScript> carrier = flags[i]->carrier();
        places.push_back(now[i].state == static_cast<int>(FlagState::onBase) ? Localize::flag_at_home
                         : carrier                                           ? carrier->playerName
                                                                             : Localize::flag_dropped);
        if (i < seen_.size() && now[i] != seen_[i]) tellChange(*flags[i]);
    }
    seen_ = now;
    tellBattle(&BattleListener::flagsMoved, places);
}

// The robbed side reads the news in the middle of the screen, and all players read it in the chat. The carrier gets a new order.
void CaptureTheFlagController::tellChange(const FlagScript& flag) const {
    const Ref<PlayerScript> actor = Tess::BCS->FindPlayerById(flag.flagState.playerCaptured), own = Tess::BCS->ps;
    if (!actor || flag.flagState.state == FlagState::onBase) return;
    const bool isTaken = flag.flagState.state == FlagState::captured;
    tellBattle(&BattleListener::chatLine,
               actor->playerName + ' ' + (isTaken ? Localize::takes_flag : Localize::dropped_flag));
    if (isTaken && own && flag.team == own->team) tellBattle(&BattleListener::message, Localize::your_flag_captured, 4.f);
}

// Marks the player's goals: his base when he has a flag, otherwise the other side's flag; also his own flag when it is away.
void CaptureTheFlagController::markPlaces() const {
    const Ref<PlayerScript> own = Tess::BCS->ps;
    std::vector<Vector3> places;
    const bool carries = own && std::ranges::any_of(flags, [&](const auto& flag) { return flag->carrier() == own; });
    for (const Ref<FlagScript>& flag : flags) {
        const bool isOwn = own && flag->team == own->team;
        const bool isAway = flag->flagState.state != FlagState::onBase;
        if (own && (isOwn ? carries || isAway : !carries))
            places.push_back((isOwn && carries ? flag->flagBase : flag->flag)->transform().position() + up * 3.2f);
    }
    tellBattle(&BattleListener::placesMarked, places);
}

// Tells the player's next goal. A flag scores only while the own one is at home, so getting that back comes first.
void CaptureTheFlagController::tellOrder() {
    const Ref<PlayerScript> own = Tess::BCS->ps;
    if (!own) return;
    const auto isOwn = [&](const Ref<FlagScript>& flag) { return flag->team == own->team; };
    const auto first = std::ranges::find_if(flags, isOwn), other = std::ranges::find_if_not(flags, isOwn);
    if (first == flags.end() || other == flags.end()) return;    // a member's call may give the avatar a side without a flag
    const FlagScript &ours = **first, &theirs = **other;
    const Ref<PlayerScript> thief = ours.carrier(), bearer = theirs.carrier();
    const bool isAway = ours.flagState.state != FlagState::onBase;
    giveOrder(bearer == own && isAway ? Localize::T("First get your own flag back")
              : bearer == own         ? Localize::you_have_flag
              : thief                 ? formatText(Localize::T("{0} has your flag: get it back"), thief->playerName)
              : isAway                ? Localize::T("Your flag lies there: touch it to return it")
              : bearer                ? formatText(Localize::T("{0} has their flag: give cover"), bearer->playerName)
                                      : Localize::T("Bring their flag to your own"));
}

}
