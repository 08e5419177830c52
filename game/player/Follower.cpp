#include "game/player/Follower.h"

#include "engine/navigation/NavigationMesh.h"
#include "engine/net/Connection.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/GameUtils.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/player/HidePlace.h"
#include "game/player/PlayerScript.h"
#include "game/player/places.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/rules/removed.h"
#include "game/rules/spawnPlaces.h"
#include "game/world/MapTrigger.h"
#include "game/world/WireScript.h"
#include "game/world/bottom.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>

namespace tess {

namespace {

// After a reconnect, other members still hit an avatar where it was before.
std::map<int, Way>& waysBefore() { return removed<Way>(); }

// The lines of accounts whose avatars were removed. A member who joins again and again isn't forgiven more stalls than others.
std::map<std::string, Lateness>& linesBefore() {
    static auto& lines = *new std::map<std::string, Lateness>;
    return lines;
}

// On the ground that bots know, or straight on if no way leads there.
double secondsOfWalk(Vector3 from, Vector3 to) {
    const Ref<NavigationMesh> ground = NavigationMesh::current();
    float way = 0;
    const std::vector<Vector3> corners = ground && ground->map() ? ground->map()->path(from, to) : std::vector<Vector3>();
    for (size_t i = 1; i < corners.size(); ++i) way += glm::distance(corners[i - 1], corners[i]);
    return std::max(way, glm::distance(from, to)) / delays::sprint;
}

// True if bots could walk there from a place where lives begin.
bool isOnWays(Vector3 place) {
    const Ref<NavigationMesh> ground = NavigationMesh::current();
    if (!ground || !ground->map()) return true;
    return std::ranges::any_of(allSpawnPlaces(), [&](Vector3 birth) { return !ground->map()->path(birth, place).empty(); });
}

}

void Follower::begin(const Ref<NetworkView>& avatar) {
    view_ = avatar;
    madeAt_ = seenAt_ = recordAt_ = lookedAt_ = steadyTime();
    records_ = RecordTimes(madeAt_);
    if (!view_) return;
    way_ = std::exchange(waysBefore()[view_->id], {});
    isBack_ = !way_.empty();
    records_ = RecordTimes(isBack_ ? std::max(way_.last().time, madeAt_ - delays::longestStall)
                                   : madeAt_ - std::min<double>(view_->age(), delays::longestSilence));
    if (view_->wasHereFirst()) ownStall_ = delays::longestSilence;    // this client was away, and not the member
    const Ref<NetworkPlayer> owner = view_->player();
    if (!owner) return;
    // A stall delays the avatar and its first records together.
    if (const auto known = linesBefore().find(owner->userId); known != linesBefore().end())
        line_ = known->second;
    else
        line_.hear(madeAt_ - std::min<double>(view_->age(), delays::longestSilence));
}

void Follower::end() {
    const double now = steadyTime();
    std::erase_if(waysBefore(), [&](const auto& entry) {
        return entry.second.empty() || entry.second.last().time + delays::longestSilence < now;
    });
    std::erase_if(linesBefore(), [now](const auto& entry) { return entry.second.isRested(now); });
    if (!view_) return;
    waysBefore()[view_->id] = std::move(way_);
    if (const Ref<NetworkPlayer> owner = view_->player()) linesBefore()[owner->userId] = line_;
}

void Follower::hear() {
    const double now = steadyTime();
    line_.hear(now, std::max(now - lookedAt_, std::exchange(ownStall_, 0)));
}

void Follower::hearRecord(int time) {
    hear();
    recordAt_ = steadyTime();
    const double age = (realtime().milliseconds() - time) / 1000.0;
    line_.believe(recordAt_, age);
    records_.hear(recordAt_, age, line_.at(recordAt_));
    isTold_ = true;
    if (!toldAt_) toldAt_ = recordAt_;
}

// The relay answers once a second, so a longer silence is that of the own line. It takes no patience from the other members.
void Follower::endFrame() {
    constexpr double longestPause = 1.4;
    lookedAt_ = steadyTime();
    const double silence = realtime().silence();
    if (silence <= longestPause) return;
    ownStall_ = silence;
    silentUntil_ = lookedAt_;
}

void Follower::look(const PlayerScript& avatar) {
    const double now = steadyTime();
    // A seat carries its avatar, whatever the avatar's client tells.
    const bool isKnown = avatar.runsHere() || avatar.isSeated;
    const Vector3 place = isKnown ? avatar.transform().position() : avatar.correctPlayerPos;
    // A copy runs on between two records, and only they tell where its avatar is.
    const bool isTold = std::exchange(isTold_, false) || isKnown;
    if (isTold && place.y > hiddenBelow) seenAt_ = now;
    if (isTold && !avatar.dead) {
        const bool isStray = !isKnown && !avatar.isHide && (!canStay(avatar.object(), place) || isBeyondReach(place));
        strayRecords_ = isStray ? strayRecords_ + 1 : 0;
    }
    // The copy of an older avatar begins where its first life began, and that of a returning one at any place where lives begin. Only
    // the next record tells where the avatar is.
    const bool isUnknown = !toldAt_ && (isBack_ || isOlderThanCopy(now));
    const bool isNews =
        isTold || (!isUnknown && (!hasPlace_ || glm::distance(place, way_.last().place) > delays::copyError));
    if (isNews && place.y > hiddenBelow && !avatar.dead) follow(avatar, place, now);
    if (isTold) records_.step();
}

// After a jump to a roof or behind a closed wall, until the avatar stands where a way leads again.
bool Follower::isBeyondReach(Vector3 place) {
    if (hasLeftGround_) hasLeftGround_ = !isOnWays(place);
    return hasLeftGround_;
}

bool Follower::isOlderThanCopy(double now) const {
    constexpr double moment = 1;
    return view_ && view_->age() > now - madeAt_ + moment;
}

void Follower::follow(const PlayerScript& avatar, Vector3 place, double now) {
    // Until the first record of this life, the avatar may have run since its birth.
    double sinceBirth = lastLifesEnd_ ? now - way_.last().time : 0;
    if (bornAt_ == avatar.spawnTime && isFromLastLife(place, now)) return;
    const bool isBorn = beginsLife(avatar, place, now);
    if (isBorn) sinceBirth = 0;
    if (isBorn && hasPlace_) lastLifesEnd_ = way_.last().place;
    const bool isOpen = isBorn || isArriving(now) || isCarried(place, now);
    // The copy of a vehicle catches up after a stall, in frames that bring no record.
    const bool isSeen = avatar.runsHere() || avatar.isSeated;
    const double delay = delays::usualPause + line_.at(now);
    const double late = avatar.isSeated ? delay : std::min(records_.extra(), delay);
    // A returning avatar goes on where it was, or begins another life.
    const bool goesOn = !way_.empty() && (hasPlace_ || secondsFor(place - way_.last().place, false) < Way::saved + late);
    if (!isOpen && !goesOn) arrive(place);
    Way::Step step{.time = isSeen ? now : std::max(records_.last(), way_.empty() ? 0 : way_.last().time),
                   .place = place,
                   .late = std::max({late, sinceBirth, 0.0}),
                   .isFree = isOpen};
    if (avatar.isSeated) rodeAt_ = now;
    step.isRidden =
        now - rodeAt_ < delays::usualPause + step.late;    // the first record after a ride may be older than its end
    if (!way_.empty() && !isOpen && !step.isRidden) {
        const Vector3 last = way_.last().place;
        step.isBlocked = !avatar.runsHere() && isThroughCubes(place, now);
        if (secondsFor(place - last, false) > Way::saved + step.late) step.walk = secondsOfWalk(last, place);
        hasLeftGround_ |= step.walk > 0 && !isOnWays(place);
    }
    if (isOpen) hasLeftGround_ = false;
    way_.add(step);
    hasPlace_ = true;
}

// A new avatar begins where lives begin, so one that appears elsewhere has come from there.
void Follower::arrive(Vector3 place) {
    const std::vector<Vector3> births = allSpawnPlaces();
    const auto near = std::ranges::min_element(births, {}, [&](Vector3 each) { return glm::distance(each, place); });
    const double age = std::min<double>(view_ ? view_->age() : 0, delays::longestSilence);
    if (near == births.end()) return;
    way_.add({.time = std::min(records_.last(), steadyTime() - age), .place = *near, .isFree = true});
}

bool Follower::isNew(double now) const { return now < madeAt_ + delays::longestSilence; }

// The avatars that were here before this client can be anywhere, and their first records tell the true places.
bool Follower::isArriving(double now) const {
    const bool isPlaced = hasPlace_ && (toldAt_ ? now >= toldAt_ + delays::roundTrip : !isNew(now));
    return view_ && view_->wasHereFirst() && !isPlaced;
}

// Newborn avatars are protected for longer than that, so a member who tells no place can't kill newcomers. After a stall of the own
// line, his first record is among the next messages.
bool Follower::isAwaited(double now) const {
    const double until = std::max(madeAt_ + delays::roundTrip, silentUntil_ + delays::usualPause);
    return (isArriving(now) || (isBack_ && !toldAt_)) && now < until;
}

// Claims has judged whether there is another life. In game types with fixed spawn places, it begins at one of them, or where the
// last one has ended.
bool Follower::beginsLife(const PlayerScript& avatar, Vector3 place, double now) {
    const bool isNext = std::exchange(bornAt_, avatar.spawnTime) != avatar.spawnTime;
    // A player who has died while his line was lost comes back where he was, and stands in his base a moment later. No call tells
    // of it.
    const double moment = delays::usualPause + line_.at(now);
    const bool isBack =
        !avatar.runsHere() && (now < toldAt_ + moment || gameTime() < avatar.spawnTime + static_cast<float>(moment));
    if (!isNext && !isBack) return false;
    const bool isAtBase = rules().traits().hasFixedSpawns || rules().traits().isDeathmatch;
    const std::vector<Vector3> births = allSpawnPlaces();
    if (isNext && (!isAtBase || births.empty())) return true;
    return std::ranges::any_of(births, [&](Vector3 each) { return glm::distance(each, place) < delays::copyError; });
}

// The master moves living avatars to their bases when he begins a round. Their clients hear of it later than this one, so their
// next records still tell the old place.
bool Follower::isFromLastLife(Vector3 place, double now) {
    if (!lastLifesEnd_) return false;
    // While a line stalls, the birth stands in the way at the time of the last record. So only its own time counts.
    const Vector3 birth = way_.last().place;
    const bool isOld = glm::distance(birth, *lastLifesEnd_) > delays::copyError &&
                       glm::distance(place, *lastLifesEnd_) < glm::distance(place, birth) &&
                       gameTime() < bornAt_ + static_cast<float>(delays::roundTrip + line_.at(now));
    if (!isOld) lastLifesEnd_.reset();
    return isOld;
}

// Asked between two records that follow each other closely. After a pause, the avatar may have taken any way.
bool Follower::isThroughCubes(Vector3 place, double now) const {
    constexpr float longest = 7, detour = 1.5f;    // metres
    const float way = glm::distance(way_.last().place, place);
    if (HidePlace::at(place) || HidePlace::at(way_.last().place)) return false;
    const double pause = std::max({now - way_.last().time, now - lookedAt_, line_.at(now)});
    const bool isClose = way < longest && pause < delays::usualPause;
    return isClose && !isWalkable(way_.last().place, place, way + detour, isFreeOfCubes);
}

// By a trigger that teleports avatars that touch it.
bool Follower::isCarried(Vector3 place, double now) const {
    if (way_.empty()) return false;
    const Way::Step& last = way_.last();
    const float seconds = static_cast<float>(std::min(now - last.time, delays::usualPause) + line_.at(now));
    const float way = glm::distance(last.place, place);
    if (way < delays::copyError) return false;
    const float run = delays::copyError + delays::fastestSprint * (seconds + static_cast<float>(delays::usualPause));
    return std::ranges::any_of(world().all<MapTrigger>(), [&](const Ref<MapTrigger>& trigger) {
        return trigger->triggerType == TriggerType::teleport &&
               way_.distanceTo(trigger->transform().position(), last.time) < run &&
               std::ranges::any_of(
                   trigger->wires,
                   [&](const Ref<WireScript>& wire) {
                       return wire && glm::distance(Vector3(wire->targetCube), place) < delays::copyError;
                   });
    });
}

// A changed program could hold back the records of its avatar, or bury the copies.
bool Follower::isHidden(double now) const { return hasRecord() && now - seenAt_ > delays::roundTrip + line_.at(now); }

// Counts records, because a stalled line leaves an avatar in the middle of its jump.
bool Follower::isStray(double seconds) const { return strayRecords_ > seconds * Realtime::streamsPerSecond; }

// After a lost connection, others see the avatar for a while where it was before.
double Follower::seenSince(double now, double late) const {
    return isNew(now) && isOlderThanCopy(now) ? 0 : now - delays::roundTrip - late;
}

double Follower::unseen(double now) const {
    return std::max(line_.at(now), std::min(now - recordAt_, delays::longestSilence));
}

// Calls can overtake the records of the avatar's way on a slow line.
float Follower::distanceFrom(Vector3 place, double seconds) const {
    const double now = steadyTime(), late = unseen(now);
    if (isArriving(now)) return 0;
    if (way_.empty()) return glm::distance(view_->transform().position(), place);
    return std::max(0.f, way_.distanceTo(place, now - seconds - late) - delays::sprint * static_cast<float>(late));
}

}
