#pragma once

namespace tess {

// The end of a round of a bomb battle or a clan war, as the hub sends it to all members.
enum RoundEnd { withoutWinner = 0, redHasWon = 1, blueHasWon = 2, masterHasLeft = 3, warBegins = 4, bombIsGone = 5 };

}
