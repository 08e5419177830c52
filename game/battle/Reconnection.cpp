#include "game/battle/Reconnection.h"

#include "engine/net/Realtime.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/net/tellWhy.h"
#include "game/player/HidePlace.h"
#include "game/player/Hiding.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"

#include <utility>

namespace tess {

void Reconnection::describe(Describe<Reconnection>&) {}

void Reconnection::created() {
    battle_ = get<Battle>();
    realtime().listeners.add(*this);
}

void Reconnection::destroyed() { realtime().listeners.remove(*this); }

void Reconnection::disconnected() {
    constexpr int mostTries = 3;
    if (realtime().offlineMode() || battle_->gameProcess == Battle::GameProcess::end) return;
    why_ = realtime().farewell();
    if (_reconnectCnt >= mostTries || !realtime().reconnectAndRejoin()) return end();
    ++_reconnectCnt;
    isAway_ = true;
    const bool isNews = !std::exchange(battle_->isReconnecting, true);    // false for the next try within the same gap
    if (isNews && battle_->gameProcess == Battle::GameProcess::game) tellBattle(&BattleListener::connectionLost);
}

void Reconnection::joinFailed(wire::Reason reason) {
    if (!battle_->isReconnecting) return;
    why_ = reason;
    end();
}

void Reconnection::end() {
    battle_->isReconnecting = false;
    battle_->EndGame(EndGameType::netError, false);
}

std::string Reconnection::whyLost() const { return why_ ? tellWhy(*why_) : Localize::BCS_endGame_lostConnection; }

void Reconnection::roomJoined() {
    if (!battle_->isReconnecting) return;
    if (isMovingOn_ && Tess::OH->hasMovedOn()) return Tess::OH->followRoom();
    startRoutine(comeBack());
}

Routine Reconnection::comeBack() {
    for (int frames = 0; frames < 2; ++frames) co_await nextFrame();    // until the room's objects have started
    if (!realtime().room()) co_return;                                  // disconnected again; the next reconnect continues
    _reconnectCnt = 0;
    battle_->isReconnecting = isAway_ = false;
    rules().settleMissedRound();
    if (Tess::OH && Tess::OH->hasMovedOn()) co_return enterAgain();
    whenBack();
    const Ref<HidePlace> locker = wasHidden_ && battle_->ps ? HidePlace::at(battle_->ps->transform().position()) : nullptr;
    if (locker) battle_->ps->get<Hiding>()->Hide(*locker);
}

// The last round needed the own avatar. With it, all objects of the next map have come into this one, and would go with it. The
// room tells of them once more when the client enters it again.
void Reconnection::enterAgain() {
    battle_->isReconnecting = isMovingOn_ = true;
    realtime().removeOwnCalls();
    realtime().destroyOwn();
    realtime().disconnect();
    realtime().reconnectAndRejoin();
}

// The connection may be lost again before the avatar starts. Then the avatar is gone.
void Reconnection::ownAvatarSpawned(PlayerScript& avatar) {
    if (!battle_->isReconnecting || !realtime().room()) return;
    _reconnectCnt = 0;
    battle_->isReconnecting = false;
    const auto last = battle_->lastLives.find(realtime().player().nickname);
    const bool goesOn = last != battle_->lastLives.end() && last->second.place == avatar.transform().position();
    if (goesOn) avatar.rotationX = lastView_.x, avatar.rotationY = lastView_.y;
    if (!goesOn || avatar.dead || lastHealth_ <= 0 || last->second.team != avatar.team) return;
    // The room may not have heard of the last medkits and wounds.
    avatar.health = lastHealth_;
    avatar.SynhronizePlayer();
}

void Reconnection::remember(const std::vector<Ref<PlayerScript>>& avatars) {
    if (battle_->ps) lastView_ = {battle_->ps->rotationX, battle_->ps->rotationY}, lastHealth_ = battle_->ps->health;
    if (battle_->ps && !isAway_) wasHidden_ = battle_->ps->isHide;
    for (const Ref<PlayerScript>& avatar : avatars) {
        battle_->lastLives[avatar->player()->nickname] = {.place = avatar->transform().position(),
                                                          .isOver = avatar->dead,
                                                          .isWatching = avatar->onlooker,
                                                          .record = *avatar,
                                                          .lastDeath = avatar->wounds->lastDeath,
                                                          .team = avatar->team,
                                                          .arms = *avatar};
    }
}

void Reconnection::waitForNews() {
    constexpr float patience = 10;    // seconds; the master may have a changed program or a worse line
    if (!battle_->isTimeOver()) return;
    if (!waitsSince_ || realTime() > *waitsSince_ + 2 * patience) waitsSince_ = realTime();    // each round has an end
    const Ref<NetworkObjectScript> hub = battle_->NO;
    const bool isAlone = !realtime().room() || realtime().player().isMaster();
    const bool isInformed = !isAway_ && hub && !hub->isBehind() && (isAlone || hub->knowsEnd());
    if (!isInformed && realTime() < *waitsSince_ + patience) battle_->gameEndTime = static_cast<int>(realTime()) + 1;
}

}
