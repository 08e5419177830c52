#include "game/referee/MissedPoints.h"

#include <algorithm>
#include <cstdlib>

namespace tess {

using Score = MissedPoints::Score;

namespace {

// Members may have heard of some points that are still on their way to others.
bool isSame(const Score& one, const Score& other) {
    constexpr int onTheirWay = 2;
    return std::ranges::equal(one, other, [](int a, int b) { return std::abs(a - b) <= onTheirWay; });
}

}

Score MissedPoints::between(const Score& own, const Score& told) {
    Score lacks(told);
    for (size_t side = 0; side < lacks.size(); ++side) lacks[side] -= own[side];
    return lacks;
}

Score MissedPoints::byMaster(const Score& own, const Score& told, int most) {
    const Score corrected = between(between(corrected_, own), told);
    if (std::ranges::any_of(corrected, [most](int points) { return std::abs(points) > most; })) return Score(own.size());
    corrected_ = corrected;
    return between(own, told);
}

Score MissedPoints::byMembers(int others) const {
    for (const auto& [member, lacks] : lacked_) {
        const auto agree = std::ranges::count_if(lacked_, [&](const auto& told) { return isSame(told.second, lacks); });
        if (2 * agree > others && !isSame(lacks, Score(lacks.size()))) return lacks;
    }
    return Score(corrected_.size());
}

void MissedPoints::add(const Score& added) {
    for (auto& [member, lacks] : lacked_) lacks = between(added, lacks);
}

}
