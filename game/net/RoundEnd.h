#pragma once

namespace tess {

// How a round of a bomb battle or a clan war has ended, as the hub tells it to all.
enum RoundEnd { withoutWinner = 0, redHasWon = 1, blueHasWon = 2, masterHasLeft = 3, warBegins = 4, bombIsGone = 5 };

}
