/*
 * Turns a player's record of a round into a score and a change of glory. The scores weigh the
 * record with the factors in worth, which Worth indexes, so that list must reach at least to
 * survival. Glory depends on team, caught and alphaZombie instead, and gloryTaken limits a loss to
 * what the profile has.
 */
#include "game/battle/roundResult.h"

#include "game/rules/RoundRecord.h"

#include <algorithm>
#include <cmath>

namespace tess::roundResult {

namespace {

constexpr int mostGlory = 9;
constexpr int safeGlory = 200;    // players with less glory lose none

}

float points(const RoundRecord& record, bool won, const List<float>& worth) {
    // Being caught costs the survival points unless the player escaped, and a lost round gives
    // none.
    const bool survived = won && (!record.caught || record.escaped);
    return worth[zombie] * static_cast<float>(record.KillZombi) + worth[infection] * static_cast<float>(record.Infected) +
           (record.DieInChest ? worth[findInHiding] : 0) + worth[hiddenSecond] * record.SecondInChest +
           worth[damage] * static_cast<float>(record.GiveDamage) + (survived ? worth[survival] : 0) +
           (record.escaped ? worth[escape] : 0);
}

float most(const RoundRecord& seen, const List<float>& worth) {
    constexpr float longestRound = 600, unseenDamage = 500;    // seconds
    // Each frag is priced at the dearer of a kill and an infection, so their mix needn't be known.
    return std::max(worth[zombie], worth[infection]) * static_cast<float>(seen.frags) + worth[findInHiding] +
           worth[hiddenSecond] * longestRound + worth[damage] * (static_cast<float>(seen.GiveDamage) + unseenDamage) +
           worth[survival] + worth[escape];
}

// Also the smallest deed puts a bot in front of those who did nothing.
int scoreOfBot(const RoundRecord& record, const List<float>& worth) {
    return static_cast<int>(
        std::ceil(worth[zombie] * static_cast<float>(record.frags) + worth[infection] * static_cast<float>(record.Infected) +
                  worth[damage] * static_cast<float>(record.GiveDamage) + (record.TeamWinner ? worth[survival] : 0)));
}

int gloryOfWinner(const RoundRecord& record, int team, int players) {
    const bool counts = team == 1 || (team == 0 && (record.alphaZombie || !record.caught));
    return counts ? std::min(players, mostGlory) : 0;
}

int gloryOfLoser(const RoundRecord& record, int team, int players, int profileGlory) {
    const bool isExcused = record.TeamWinner && team == 0;
    const bool loses = (record.alphaZombie || record.caught) && profileGlory >= safeGlory && !isExcused;
    // Halving drops the remainder: 5 players cost 2 glory, 9 or more cost 4, and 1 costs none.
    return loses ? -(std::min(players, mostGlory) / 2) : 0;
}

// With 3 glory in the profile, a change of -4 becomes -3; gains pass unchanged.
int gloryTaken(int profileGlory, int change) { return std::max(change, -std::max(profileGlory, 0)); }

}
