/*
 * Names the fields of a round's result for the type description; members left out here, such as
 * playerExp, deadTimes and inTutorial, are not described under any name.
 */
#include "game/catalogue/EndGameStats.h"

namespace tess {

void EndGameStats::describe(Describe<EndGameStats>& stats) {
    stats.field("endGameType", &EndGameStats::endGameType)
        .field("deltaExp", &EndGameStats::deltaExp)
        .field("deltaInfection", &EndGameStats::deltaInfection)
        .field("NewDeltaPoints", &EndGameStats::NewDeltaPoints)
        .field("NewDeltaDollar", &EndGameStats::NewDeltaDollar)
        .field("bonuses", &EndGameStats::bonuses)
        .field("glory", &EndGameStats::glory)
        .field("deltaGlory", &EndGameStats::deltaGlory);
}

}
