#pragma once

#include "engine/base/List.h"

#include <cstddef>

namespace tess {

struct RoundRecord;

// What a round has brought a player.
namespace roundResult {

// What each deed is worth, and how points become money and experience.
enum Worth : size_t { zombie, infection, escape, findInHiding, hiddenSecond, damage, survival, money, experience };

float points(const RoundRecord& record, bool won, const List<float>& worth);
int scoreOfBot(const RoundRecord& record, const List<float>& worth);
int gloryOfWinner(const RoundRecord& record, int team, int players);
int gloryOfLoser(const RoundRecord& record, int team, int players, int profileGlory);
int gloryTaken(int profileGlory, int change);    // it never falls below nothing

}

}
