#pragma once

#include "engine/base/List.h"

#include <cstddef>

namespace tess {

struct RoundRecord;

// A player's results of a round.
namespace roundResult {

// Indexes of the factors for each achievement, and for money and experience.
enum Worth : size_t { zombie, infection, escape, findInHiding, hiddenSecond, damage, survival, money, experience };

float points(const RoundRecord& record, bool won, const List<float>& worth);
float most(const RoundRecord& seen, const List<float>& worth);    // the best score of a player with these kills and damage
int scoreOfBot(const RoundRecord& record, const List<float>& worth);    // a TeamWinner has survived
int gloryOfWinner(const RoundRecord& record, int team, int players);
int gloryOfLoser(const RoundRecord& record, int team, int players, int profileGlory);
int gloryTaken(int profileGlory, int change);    // total glory never falls below 0

}

}
