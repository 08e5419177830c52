#include "game/referee/Evidence.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

constexpr int survivable = 600;

}

TEST(Evidence, ForgetsWhatAnHonestPlayerHasHealed) {
    Evidence evidence;
    for (float second = 0; second < 120; ++second) {    // loses and regains ten points in each second, as in two heal zones
        evidence.seeHealing(10);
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
TEST(Evidence, BelievesOnlyTheHealingOfCardsWithoutSeeingIt) {
    const auto left = [](int lostASecond, int seenToHeal, int seconds) {
        Evidence evidence;
        for (int second = 0; second < seconds; ++second) {
            evidence.seeHealing(seenToHeal);
            evidence.hit(lostASecond);
            evidence.told(0, second);
        }
        return evidence.damage();
    };
    EXPECT_LT(left(8, 5, 120), 100) << "in a heal zone";
    EXPECT_GT(left(110, 0, 7), survivable) << "before a gun, for seven seconds";
    EXPECT_GT(left(110, 5, 8), survivable) << "the same in a heal zone";
    EXPECT_GT(left(10, 0, 120), survivable) << "a little at a time, for two minutes";
}

TEST(Evidence, SavesNoHealingForLater) {
    Evidence evidence;
    for (int second = 0; second < 600; ++second) {    // unhurt in a heal zone
        evidence.seeHealing(5);
        evidence.told(0, second);
    }
    evidence.hit(1000);
    evidence.told(0, 600);
    EXPECT_GT(evidence.damage(), survivable);
}
