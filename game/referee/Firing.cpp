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

bool Firing::hit(int victim, double pause, double now, double late) {
    Pace& pace = hits_.try_emplace(victim, jitter).first->second;
    if (pace.isInDebt(now, late)) return false;
    pace.spend(shortest * pause, now, late);
    return true;
}

// A card can make the first pause shorter than the next ones, and the jitter covers that, too.
bool Firing::launch(const std::string& projectile, double pause, double saved, double now, double late) {
    return launches_.try_emplace(projectile, saved + jitter).first->second.take(shortest * pause, now, late);
}

bool Firing::freeze(double pause, double now, double late) { return freezes_.take(shortest * pause, now, late); }

const std::string& Firing::wallBefore(int victim, double now, const std::function<std::string()>& find) {
    constexpr double moment = 0.1;
    Wall& wall = walls_[victim];
    if (now >= wall.until) wall = {now + moment, find()};
    return wall.objection;
}

bool Harms::take(int hazard, double pause, bool isCovered, double now, double late) {
    constexpr double forgotten = 30;    // later, another object may have the same id
    if (pause > 0) return paces_.try_emplace(hazard, 2 + pause).first->second.take(shortest * pause, now, late);
    Bursts& bursts = bursts_[hazard];
    if (now - std::exchange(bursts.last, now) > forgotten) bursts.count = 0;
    return ++bursts.count <= (isCovered ? 2 : 1);
}

}
