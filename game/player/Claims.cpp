#include "game/player/Claims.h"

#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"

#include <algorithm>
#include <utility>

namespace tess {

void Claims::describe(Describe<Claims>&) {}

// Only hunts have bots. In other battles, a changed client could bring its own ones and shoot them for points.
void Claims::created() {
    avatar_ = get<PlayerScript>();
    madeAt_ = gameTime();
    const Ref<NetworkView> view = get<NetworkView>();
    const bool isBot = view && !view->data.empty();
    if (!isBot || view->isMine() || rules().traits().isHunt) return;
    avatar_->dead = true;    // calls in this frame still reach it
    object().setActive(false);
    destroy(object());
}

void Claims::update() {
    noticeRound();
    if (rules().choosesZombies()) choiceAt_ = gameTime();
    const Ref<NetworkPlayer> owner = avatar_->player();
    if (isTrusted() || !Tess::BCS || !owner || owner->avatar != avatar_ || avatar_->bot) return;
    Tess::BCS->others[owner->number()] = {avatar_->onlineId, avatar_->team, avatar_->dead, *avatar_};
}

void Claims::replaceLast() {
    const Ref<NetworkPlayer> owner = avatar_->player();
    if (isTrusted() || !Tess::BCS || !owner || avatar_->bot) return;
    const auto known = Tess::BCS->others.find(owner->number());
    if (known == Tess::BCS->others.end() || known->second.id == avatar_->onlineId) return;
    const Battle::Other last = known->second;
    if (const Ref<PlayerScript> other = PlayerScript::FromId(last.id)) destroy(other->object());
    noticeRound();
    isLifeDue_ = false;
    avatar_->SetTeam(last.team, false);
    avatar_->endLife();
    static_cast<RoundRecord&>(*avatar_) = last.record;
    if (!last.isDead) ++avatar_->deadTimes;
}

bool Claims::isTrusted() const { return !realtime().room() || avatar_->runsHere(); }

// The damage of the last round is no evidence, since some rounds begin with new health for the living.
void Claims::noticeRound() {
    if (!Tess::BCS || round_ == Tess::BCS->gameStartTime) return;
    const Ref<NetworkView> view = get<NetworkView>();
    hasSeenRound_ = std::exchange(round_, Tess::BCS->gameStartTime) >= 0 || (view && !view->wasHereFirst());
    isLifeDue_ = isLateDeathDue_ = true;
    choosesUntil_ = gameTime() + delays::longestStall;
    avatar_->wounds->forget();
    if (!isTrusted()) avatar_->GiveDamage = 0;
}

bool Claims::mayLive() {
    noticeRound();
    // Between two rounds, the lives of the next one can begin before this client's clock does.
    const bool isBetween = Tess::BCS && Tess::BCS->gameProcess == Battle::GameProcess::restart;
    if (isTrusted() || isLifeDue_ || isBetween) return true;
    if (avatar_->dead && !avatar_->onlooker && rules().letsReturn()) return !isCaught() && takeReturn();
    const bool isLate = avatar_->dead && gameTime() < avatar_->spawnTime + delays::longestStall;
    return isLate && std::exchange(isLateDeathDue_, false);
}

// An avatar that dies in a round has used up the life that came with the round. Only after a death of the last round, this life is
// still due.
void Claims::lifeEnded() {
    noticeRound();
    if (realTime() > round_ + static_cast<float>(delays::longestStall)) isLifeDue_ = false;
}

// Calls can overtake records. When a line stalls, the master's call for a new life reaches the owner some seconds later, and until
// then his records tell of the last death. A death in the new life has a call of its own.
bool Claims::isOfLastLife(bool isDead) {
    hasToldLife_ |= !isDead;
    const double onItsWay = hasToldLife_ ? delays::roundTrip : delays::longestStall;
    return isDead && !avatar_->dead && gameTime() < avatar_->spawnTime + static_cast<float>(onItsWay);
}

// Where zombies hunt people, the fallen join the zombies before they return. A changed client could keep its avatar a human.
bool Claims::isCaught() const { return rules().traits().hasZombies && avatar_->team == 1; }

// After a stall, a death and the next life arrive together. An avatar that came back at once each time would be a source of points
// for its killer. Where monsters fight, nobody gets points for it, and a video can end the pause.
bool Claims::takeReturn() {
    constexpr float shortest = 0.5f;    // share of the pause, with the best card
    const float pause = shortest * (avatar_->nextRespawnTime - avatar_->deadTime);
    const bool isDue = gameTime() > avatar_->deadTime + pause - static_cast<float>(delays::usualPause);
    return isDue || rules().traits().hasMonsters || quickReturns_.take(1, gameTime());
}

// The master chooses the first zombies, and tells returning players that they have become one. Otherwise nobody changes the side
// of another player.
bool Claims::mayJoin(int team, bool isByOwner) {
    noticeRound();
    const bool hasZombies = rules().traits().hasZombies;
    if (!realtime().room() || (isByOwner && avatar_->runsHere())) return true;
    if (team == avatar_->team && (isByOwner || !avatar_->runsHere())) return true;
    if (team < -1 || team > 1) return false;    // there are two sides, and -1 for none
    const bool isBack = hasZombies && avatar_->runsHere() && gameTime() < backSince_ + delays::longestStall;
    if (!isByOwner && !isBack && team == 0 && avatar_->team != 0 && hasEnoughZombies()) return false;
    if (!isByOwner && !rules().choosesZombies() && !isBack) return false;
    if (isByOwner && team == 0 && turnsAlive()) return false;
    const GameTypeTraits& traits = rules().traits();
    if (isByOwner && avatar_->dead && traits.choosesSides && !traits.keepsSides) return true;    // a change costs a life
    return team == avatar_->team || (team == 0 && hasZombies) || avatar_->team == -1 || gameTime() < choosesUntil_;
}

// People turn into zombies by their death, or by the master's choice, which their own word repeats. The call for the next life can
// come before that for the next side. Newcomers may begin as zombies, and a client that has just come may have missed a death.
bool Claims::turnsAlive() const {
    const float last = std::max({madeAt_, choiceAt_, avatar_->nextRespawnTime});
    return rules().traits().hasZombies && !avatar_->bot && avatar_->team == 1 && !avatar_->dead &&
           gameTime() > last + static_cast<float>(delays::longestStall);
}

// In one event of the hunt, all others hunt a single human.
bool Claims::hasEnoughZombies() {
    constexpr int loneHuman = 2;    // number of the event
    if (!Tess::BCS || !rules().traits().isHunt || rules().eventNum() == loneHuman) return false;
    const int players = static_cast<int>(Tess::BCS->playersInfo.size());
    const int forEach = std::max(1, Tess::GPS ? Tess::GPS->zDiv : 1);
    return Tess::BCS->count().living[0] >= (players + forEach - 1) / forEach;
}

bool Claims::mayEscape() const {
    return isTrusted() || avatar_->escaped || (rules().isAtExit(*avatar_) && !avatar_->hasJumped());
}

// The owner repeats the news of a shield while it lasts. Wounds protects newborn avatars without this.
void Claims::shield(bool isOn) {
    constexpr float lasts = 3.5f;    // seconds
    const float now = gameTime();
    if (!isOn) shieldedUntil_ = 0;
    if (!isOn || avatar_->dead || now < std::max(shieldedUntil_, avatar_->spawnTime + lasts)) return;
    if (cards_.take(1, now)) shieldedUntil_ = now + lasts;
}

bool Claims::isShielded() const { return avatar_->invulnerable && (isTrusted() || gameTime() < shieldedUntil_); }

}
