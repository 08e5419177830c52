#pragma once

#include "game/catalogue/FastInventar.h"
#include "game/server/PlayerAccount.h"

namespace tess {

// A reward for the player's glory: a chest, a character or money.
struct GloryReward {
    int threshold = 0;
    FastInventar thing;
    int money = 0;
};

// The threshold after this one; the same threshold when the track ends here.
int nextGloryThreshold(const List<GloryGradation>& steps, int threshold);

// All rewards in their order. Each character comes once.
List<GloryReward> gloryTrack(const List<GloryGradation>& steps, const List<int>& characters);

}
