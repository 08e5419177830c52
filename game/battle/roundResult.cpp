#include "game/battle/roundResult.h"

#include "game/player/PlayerScript.h"

#include <algorithm>

namespace tess::roundResult {

namespace {

constexpr int mostGlory = 9;
constexpr int safeGlory = 200;    // who has less loses none

}

float points(const PlayerScript& avatar, bool won, const List<float>& worth) {
    const bool survived = won && (!avatar.caught || avatar.escaped);
    return worth[zombie] * static_cast<float>(avatar.KillZombi) + worth[infection] * static_cast<float>(avatar.Infected) +
           (avatar.DieInChest ? worth[findInHiding] : 0) + worth[hiddenSecond] * avatar.SecondInChest +
           worth[damage] * static_cast<float>(avatar.GiveDamage) + (survived ? worth[survival] : 0) +
           (avatar.escaped ? worth[escape] : 0);
}

int scoreOfBot(const PlayerScript& avatar, const List<float>& worth) {
    return static_cast<int>(worth[zombie] * static_cast<float>(avatar.frags) +
                            worth[infection] * static_cast<float>(avatar.Infected) +
                            worth[damage] * static_cast<float>(avatar.GiveDamage));
}

int gloryOfWinner(const PlayerScript& avatar, int players) {
    const bool counts = avatar.team == 1 || (avatar.team == 0 && (avatar.alphaZombie || !avatar.caught));
    return counts ? std::min(players, mostGlory) : 0;
}

int gloryOfLoser(const PlayerScript& avatar, int players, int profileGlory) {
    const bool isExcused = avatar.TeamWinner && avatar.team == 0;
    const bool loses = (avatar.alphaZombie || avatar.caught) && profileGlory >= safeGlory && !isExcused;
    return loses ? -(std::min(players, mostGlory) / 2) : 0;
}

int gloryTaken(int profileGlory, int change) { return std::max(change, -std::max(profileGlory, 0)); }

}
