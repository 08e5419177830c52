#pragma once

#include "engine/base/Type.h"

namespace tess {

enum class EndGameType { exit = 0, netError = 1, win = 2, lose = 3, endsesion = 4 };

// What a player brings home from a round. The old values are those of the profile when it ended.
class EndGameStats : public Resource {
    RECORD(EndGameStats, Resource)

public:
    EndGameType endGameType = EndGameType::exit;
    bool inTutorial = false;    // where characters learn nothing
    int playerExp = 0, deltaExp = 0;
    int playerFrags = 0, deltaFrags = 0, deltaInfection = 0;
    int playerMoney1 = 0, deltaMoney = 0;
    float NewDeltaPoints = 0;
    int NewDeltaDollar = 0;
    int playerLevel = 0, newLevel = 0;
    List<int> bonuses;    // how often each was earned
    int win = 0, deadTimes = 0;
    int glory = 0;    // what the profile can take of deltaGlory
    int deltaGlory = 0;
};

}
