#pragma once

#include "engine/base/Type.h"

namespace tess {

enum class EndGameType { exit = 0, netError = 1, win = 2, lose = 3, endsesion = 4 };

// A player's earnings of a round. The old values are those of the profile when the round ended.
class EndGameStats : public Resource {
    RECORD(EndGameStats, Resource)

public:
    EndGameType endGameType = EndGameType::exit;
    bool inTutorial = false;    // the tutorial gives characters no experience
    int playerExp = 0, deltaExp = 0;
    int playerFrags = 0, deltaFrags = 0, deltaInfection = 0;
    int playerMoney1 = 0, deltaMoney = 0;
    float NewDeltaPoints = 0;
    int NewDeltaDollar = 0;
    int playerLevel = 0, newLevel = 0;
    List<int> bonuses;    // how often each bonus was earned
    int win = 0, deadTimes = 0;
    int glory = 0;    // deltaGlory, limited so that the profile's glory doesn't fall below 0
    int deltaGlory = 0;
};

}
