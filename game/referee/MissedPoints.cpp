#include "game/referee/MissedPoints.h"

#include <algorithm>
#include <cstdlib>

namespace tess {

using Score = MissedPoints::Score;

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

void MissedPoints::ask(const Score& own) {
    asked_ = own;
    added_.assign(own.size(), 0);
    lacked_.clear();
}

// The middle answer is no farther from the truth than that of an honest member, as long as most members are honest. Of two middle ones,
// that one counts which changes less.
Score MissedPoints::byMembers(int others) const {
    Score lacks(asked_.size());
    if (others < 2 || 2 * static_cast<int>(lacked_.size()) <= others) return lacks;
    for (size_t side = 0; side < lacks.size(); ++side) {
        std::vector<int> answers;
        for (const auto& [member, lacked] : lacked_) answers.push_back(lacked[side]);
        std::ranges::sort(answers);
        const int low = answers[(answers.size() - 1) / 2], high = answers[answers.size() / 2];
        lacks[side] = std::clamp(0, low, high);
    }
    return between(added_, lacks);
}

std::optional<Score> MissedPoints::ofMost(const std::vector<Score>& told) {
    for (const Score& score : told) {
        if (2 * std::ranges::count(told, score) > static_cast<int>(told.size())) return score;
    }
    return {};
}

void MissedPoints::add(const Score& added) {
    for (size_t side = 0; side < added.size(); ++side) added_[side] += added[side];
}

}
