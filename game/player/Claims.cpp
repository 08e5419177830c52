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
#include <cstdlib>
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
    isLifeDue_ = kills_.isResetDue = deaths_.isResetDue = true;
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
    if (team < -1 || team > 1) return false;    // there are two sides, and -1 for none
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

// On bad lines two clients can count differently, and then the owner's number makes all tables equal.
int Claims::believed(int told, int own, Count& count) const {
    constexpr int mostMissed = 2;
    if (isTrusted() || !isInformed_) return told;
    if (told == 0 && std::exchange(count.isResetDue, false)) {
        count.missed = 0;
        return 0;
    }
    const int missed = told - (own - count.missed);
    if (std::abs(missed) > mostMissed) return own;
    count.missed = missed;
    return told;
}

int Claims::kills(int told) { return believed(told, avatar_->frags, kills_); }
int Claims::deaths(int told) { return believed(told, avatar_->deadTimes, deaths_); }

// The master may have answered before the latest kills, which this client has counted already. So a small difference says
// nothing.
void Claims::learn(int kills, int deaths) {
    constexpr int onTheirWay = 3;
    isInformed_ = true;
    if (std::abs(kills - avatar_->frags) > onTheirWay) avatar_->frags = kills;
    if (std::abs(deaths - avatar_->deadTimes) > onTheirWay) avatar_->deadTimes = deaths;
}

}
