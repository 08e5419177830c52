#pragma once

#include "engine/base/List.h"

namespace tess {

class Json;

// What the server can tune without a new client, and the constants beside it.
struct GameRules {
    List<int> xpFromLvl = List<int>(10);         // what each level of a character takes
    List<int> needLvlForSkill = List<int>(7);    // levels that open card slots
    List<int> PriceUpgradeCharacter{100, 250, 500, 750, 1000, 1500, 2500, 5000, 10000};
    List<int> PriceUpgradeCard{500, 1000, 2500, 5000};

    int SecondsToStartNewRound = 17;    // after the banner: the best player, then the rewards
    int respawnTime = 30;
    int rankStep = 200;
    int playerLevelToCreateClan = 15, playerLevelToJoinClan = 5, clanwarNumPlayers = 10, clanOrderLimit = 3;

    // Infection
    int zDiv = 3;
    List<int> maxCountPlayerToEvent = List<int>(2), chancToEvent = List<int>(3), slowMoTime = List<int>(3);
    int timeZombieResp = 0;    // seconds; 0: each character's own
    float regeneration = 0;
    int nextMapTime = 0;

    void readInfection(const Json& settings);    // "hideconf" of the login reply
};

}
