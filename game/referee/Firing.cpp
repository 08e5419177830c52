#include "game/referee/Firing.h"

#include <utility>

namespace tess {

namespace {

constexpr double shortest = 0.85;    // share of its normal pause that an action must take at least
constexpr double jitter = 0.7;       // by which two actions can come closer together than they were

}

bool Firing::hasHeld(int weapon, double now, double late) const {
    constexpr double moment = 1;
    const auto held = heldUntil_.find(weapon);
    return held != heldUntil_.end() && now - held->second < moment + late;
}

// Each life begins with full clips.
void Firing::live(float birth, bool isZombie, double now) {
    if (std::exchange(birth_, birth) != birth) clips_.clear();
    if (std::exchange(isZombie_, isZombie) != isZombie) turnedAt_ = now;
}

bool Firing::hasTurned(double now, double late) const { return now < turnedAt_ + delays::roundTrip + late; }

bool Firing::hit(int victim, int weapon, const Rate& rate, double share, double now, double late) {
    Pace& pace = hits_.try_emplace(victim, jitter).first->second;
    if (pace.isInDebt(now, late) || !takeRound(victim, weapon, rate, share, now, late)) return false;
    pace.spend(shortest * share * rate.pause, now, late);
    return true;
}

bool Firing::shoot(int weapon, const std::string& projectile, const Rate& rate, double now, double late) {
    return takeRound(0, weapon, rate, 1, now, late) && launch(projectile, rate.pause, rate.pause, now, late);
}

// In the long run each shot takes its pause and its share of a reload, since no weapon is loaded while another one fires. The first
// clip of each weapon has saved a whole reload.
bool Firing::takeRound(int victim, int weapon, const Rate& rate, double share, double now, double late) {
    constexpr double quickest = 0.8;    // share of the pause, with the best card
    if (rate.reload <= 0) return true;
    Clips& clips = clips_.try_emplace(victim, Clips{Pace(jitter)}).first->second;
    if (clips.weapons.insert(weapon).second) clips.pace.add(rate.clip + rate.pause);
    return clips.pace.take(share * (quickest * rate.pause + rate.reload), now, late);
}

// A card can make the first pause shorter than the next ones, and the jitter covers that, too.
bool Firing::launch(const std::string& projectile, double pause, double saved, double now, double late) {
    return launches_.try_emplace(projectile, saved + jitter).first->second.take(shortest * pause, now, late);
}

bool Firing::freeze(double pause, double now, double late) { return freezes_.take(shortest * pause, now, late); }

bool Firing::forgiveLateView(double now) {
    constexpr double pause = 15;
    if (now > blindSince_ + pause) blindSince_ = now;
    return now < blindSince_ + delays::roundTrip;
}

const std::string& Firing::wallBefore(int victim, double now, const std::function<std::string()>& find) {
    constexpr double moment = 0.1;
    Wall& wall = walls_[victim];
    if (now >= wall.until) wall = {now + moment, find()};
    return wall.objection;
}

bool Harms::take(int hazard, double pause, double now, double late) {
    return paces_.try_emplace(hazard, 2 + pause).first->second.take(shortest * pause, now, late);
}

bool Harms::takeBurst(int member, const std::set<int>& hazards, bool isCovered, double now) {
    constexpr double forgotten = 30;    // later, another object may have the same id
    Bursts& bursts = bursts_[member];
    if (now - bursts.last > forgotten) bursts = {};
    bursts.last = now;
    bursts.hazards.insert(hazards.begin(), hazards.end());
    if (bursts.hits >= bursts.hazards.size() * (isCovered ? 2 : 1)) return false;
    ++bursts.hits;
    return true;
}

}
