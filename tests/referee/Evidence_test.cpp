#include "game/referee/Evidence.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

constexpr int survivable = 600;

}

TEST(Evidence, ForgetsWhatAnHonestPlayerHasHealed) {
    Evidence evidence;
    for (float second = 0; second < 120; ++second) {    // loses and regains ten points in each second, as on a heal zone
        evidence.hit(10);
        evidence.told(10, survivable, second);
        evidence.told(0, survivable, second + 0.5f);
    }
    EXPECT_EQ(evidence.damage(), 0);
}

TEST(Evidence, GrowsAgainstAPlayerWhoClaimsToBeUnhurt) {
    Evidence evidence;
    for (float second = 0; second < 20; ++second) {
        evidence.hit(80);
        evidence.told(0, survivable, second);
    }
    EXPECT_GT(evidence.damage(), survivable);
}

TEST(Evidence, CountsHitsOnTheirWayOnce) {
    Evidence evidence;
    evidence.hit(30);
    evidence.told(0, survivable, 0);    // sent before the hit arrived
    evidence.told(30, survivable, 0.1f);
    EXPECT_EQ(evidence.damage(), 30);
}
