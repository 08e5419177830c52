#include "game/player/Claims.h"

#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"

#include <algorithm>
#include <utility>

namespace tess {

void Claims::describe(Describe<Claims>&) {}

// An avatar that is made in this client's presence has done nothing yet.
void Claims::created() {
    constexpr float onItsWay = 5;    // seconds
    avatar_ = get<PlayerScript>();
    isInformed_ = realtime().room() && get<NetworkView>()->age() < onItsWay;
}

bool Claims::isTrusted() const { return !realtime().room() || avatar_->runsHere(); }

// The damage of the last round is no evidence, since some rounds begin with new health for the living.
void Claims::noticeRound() {
    if (!Tess::BCS || round_ == Tess::BCS->gameStartTime) return;
    hasSeenRound_ = std::exchange(round_, Tess::BCS->gameStartTime) >= 0 || isInformed_;
    constexpr float longestStall = 15;    // seconds
    isLifeDue_ = isKillsResetDue_ = isDeathsResetDue_ = true;
    choosesUntil_ = gameTime() + longestStall;
    avatar_->wounds->forget();
    if (!isTrusted()) avatar_->GiveDamage = 0;
}

bool Claims::mayLive() {
    noticeRound();
    return isTrusted() || isLifeDue_ || (avatar_->dead && !avatar_->onlooker && rules().letsReturn());
}

// The master chooses the first zombies. In other game types nobody changes the side of another player.
bool Claims::mayJoin(int team, bool isByOwner) {
    noticeRound();
    const bool hasZombies = rules().traits().hasZombies;
    if (!realtime().room() || (isByOwner && avatar_->runsHere()) || team == avatar_->team) return true;
    if (!isByOwner && !hasZombies) return false;
    return (team == 0 && hasZombies) || avatar_->team == -1 || gameTime() < choosesUntil_;
}

bool Claims::mayEscape() const {
    return isTrusted() || avatar_->escaped || (rules().isExit(avatar_->correctPlayerPos) && !avatar_->hasJumped());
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

int Claims::believed(int told, int seen, bool& isResetDue) const {
    if (isTrusted() || !isInformed_) return told;
    return told == 0 && std::exchange(isResetDue, false) ? 0 : seen;
}

int Claims::kills(int told) { return believed(told, avatar_->frags, isKillsResetDue_); }
int Claims::deaths(int told) { return believed(told, avatar_->deadTimes, isDeathsResetDue_); }

void Claims::learn(int kills, int deaths) {
    isInformed_ = true;
    avatar_->frags = kills;
    avatar_->deadTimes = deaths;
}

}
