#pragma once

#include "engine/base/List.h"
#include "services/gameserver/protocol.h"

namespace tess {

class Json;

// Rules that the server can change without a new client, and the constants beside them.
struct GameRules {
    List<int> xpFromLvl = List<int>(10);         // experience for each level of a character
    List<int> needLvlForSkill = List<int>(7);    // levels at which card slots open
    List<int> PriceUpgradeCharacter{100, 250, 500, 750, 1000, 1500, 2500, 5000, 10000};
    List<int> PriceUpgradeCard{500, 1000, 2500, 5000};

    int SecondsToStartNewRound = 17;    // time for the best player and the rewards, after the banner
    int respawnTime = 30;
    int rankStep = 200;
    int playerLevelToCreateClan = 15, playerLevelToJoinClan = 5, clanwarNumPlayers = protocol::clanWarPlayers,
        clanOrderLimit = 3;

    // Infection
    int zDiv = 3;
    List<int> maxCountPlayerToEvent = List<int>(2), chancToEvent = List<int>(3), slowMoTime = List<int>(3);
    int timeZombieResp = 0;    // in seconds; 0: each character has a time of its own
    float regeneration = 0;
    int nextMapTime = 0;

    void readInfection(const Json& settings);    // reads "hideconf" of the login reply
};

}
