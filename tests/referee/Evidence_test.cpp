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
        evidence.told(10, second);
        evidence.told(0, second + 0.5f);
    }
    EXPECT_EQ(evidence.damage(), 0);
}

TEST(Evidence, GrowsAgainstAPlayerWhoClaimsToBeUnhurt) {
    Evidence evidence;
    for (float second = 0; second < 20; ++second) {
        evidence.hit(80);
        evidence.told(0, second);
    }
    EXPECT_GT(evidence.damage(), survivable);
}

TEST(Evidence, CountsHitsOnTheirWayOnce) {
    Evidence evidence;
    evidence.hit(30);
    evidence.told(0, 0);    // sent before the hit arrived
    evidence.told(30, 0.1f);
    EXPECT_EQ(evidence.damage(), 30);
}

// 600 points more than healing can explain are enough for a vote.
TEST(Evidence, LimitsWhatHealsInAMinuteAndInALife) {
    const auto left = [](float hitsASecond, float seconds) {
        Evidence evidence;
        for (float second = 0; second < seconds; ++second) {
            evidence.hit(static_cast<int>(hitsASecond));
            evidence.told(0, second);
        }
        return evidence.damage();
    };
    EXPECT_LT(left(8, 120), 100) << "in a heal zone";
    EXPECT_GT(left(30, 60), survivable);
    EXPECT_GT(left(10, 600), survivable) << "a little at a time, for ten minutes";
}
