#pragma once

#include "engine/base/List.h"
#include "game/catalogue/EndGameStats.h"
#include "game/core/gameTypes.h"

#include <string>

namespace tess {

class Battle;
class PlayerScript;
class Texture;

// A line about one kind of deed that the player reads after the round.
struct BonusLine {
    Asset<Texture> picture;
    std::string text;
    int experience = 0;
};

// The report of a round: what this client's avatar has earned. roundResult.h has the formulas.
namespace roundReport {

// `worth` is in the order of roundResult::Worth.
Asset<EndGameStats> earnings(const Battle& battle, EndGameType how, const List<float>& worth);
List<BonusLine> bonusLines(const Battle& battle, EndGameType how);

// The end of a round of the infection for an avatar, and whether it is on the winning side.
EndGameType resultOf(PlayerScript& avatar, int winner, bool isWaiting);

void send(GameType type, const EndGameStats& stats);    // to the game server

}

}
