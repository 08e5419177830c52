#pragma once

#include "engine/base/List.h"
#include "engine/base/WallClock.h"
#include "game/server/Clans.h"

#include <optional>
#include <string>

namespace tess {

template<class T>
class Describe;

// Up to maxGlory, the rewards of the glory track are cutGlory points apart.
struct GloryGradation {
    enum class TypeIf { Less = 0, Equally = 1 };
    int maxGlory = 0;
    int cutGlory = 0;
    TypeIf typeIf = TypeIf::Less;
    static void describe(Describe<GloryGradation>& step);
};

// The player's identity and progress.
struct PlayerAccount {
    int playerId = 0;    // 0 before the login
    std::string playerName;
    int age = 0, permissibleAge = 0;
    int playerLevel = 0;
    int playerExp = 0;      // gained with all characters; it decides the level
    int playerMoney = 0;    // the balance in the last answer of the server
    int playerFrags = 0, playerDead = 0;

    int glory = 0;
    int nextGloryOpen = 5, lastGloryOpen = 0;    // thresholds on the glory track
    List<GloryGradation> gloryGradation;
    int minimumGloryForOnline = 100;

    int playerVoices = 0;    // number of payments so far
    float vipEnd = 0;        // end of VIP on the game clock
    int moderType = 0, moderLastContest = 0;
    DateTime registerTime;
    List<int> dataStarterPakc{2020, 1, 1};    // first day on which starter packs are sold
    int duration = 7;                         // days after the registration on which they are sold
    int dayNum = 0;
    int bonusDay = 0;    // day of the login bonus that hasn't been shown yet
    List<int> parts;
    std::optional<ClanInfo> clan;
    bool firstVisit = false, needTraining = false;
};

}
