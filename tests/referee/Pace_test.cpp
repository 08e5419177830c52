#include "game/referee/Pace.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

// Somebody who fires every 0.1 s over a line that is silent from 10 s to `until`, and then brings all of it.
int refusedShots(double until, double interval = 0.1) {
    Lateness line;
    Pace pace(1);
    int refused = 0, waiting = 0;
    for (int tick = 0; tick < 400; ++tick) {
        const double now = tick * 0.1;
        waiting += static_cast<int>(0.1 / interval);
        if (now > 10 && now < until) continue;
        line.hear(now);
        for (; waiting > 0; --waiting) refused += !pace.take(0.9 * interval, now, line.at(now));
    }
    return refused;
}

}

TEST(Pace, RefusesNobodyWhoseLineStalls) {
    for (double until : {0, 11, 13, 15, 17}) EXPECT_EQ(refusedShots(until), 0) << until;
}

TEST(Pace, AllowsForAStallBeforeTheFirstAction) {
    Pace pace(1);
    EXPECT_TRUE(pace.take(4, 100, 4));
    EXPECT_FALSE(pace.take(4, 100, 4));
}

TEST(Pace, RefusesWhoIsTwiceAsFast) {
    Lateness line;
    Pace pace(1);
    int counted = 0;
    for (double now = 0; now < 20; now += 0.05) {
        line.hear(now);
        counted += pace.take(0.1, now, line.at(now));
    }
    EXPECT_NEAR(counted, 210, 3);
}

TEST(Pace, ADebtIsPaidWithTime) {
    Pace pace(1);
    pace.spend(4, 0, 0);
    EXPECT_TRUE(pace.isInDebt(2, 0));
    EXPECT_FALSE(pace.isInDebt(3.1, 0));
}

// A changed program can fall silent again and again, and send all its hits at once.
TEST(Lateness, IsForgivenAsOftenAsBadLinesStall) {
    double forgiven = 0;
    Lateness line;
    for (double now = 0; now < 300; now += 5) {
        line.hear(now);
        forgiven += line.at(now);
    }
    EXPECT_LT(forgiven, 70) << "of 300 s";
    Lateness other;
    for (double now = 0; now < 600; now += now > 0 && static_cast<int>(now) % 60 == 0 ? 5 : 0.5) {
        other.hear(now);
        if (static_cast<int>(now) % 60 == 5 && now > 60) EXPECT_GE(other.at(now), 4.5) << now;
    }
}
