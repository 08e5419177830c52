#include "game/referee/Pace.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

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

// Ways are judged by the times of an avatar's records, which are believed as far as the line can have delayed them.
TEST(Lateness, LastsAsLongAsTheLineIsLate) {
    struct Delay {
        double until, seconds;
    };
    struct Case {
        const char* what;
        std::vector<Delay> delays;
    };
    const Case cases[] = {
        {"a stall", {{10, 0.1}, {10.1, 5}}},
        {"a line that stays late for longer than a moment", {{10, 0.1}, {18, 3.5}}},
        {"a line that is late already and stalls again", {{10, 0.1}, {11, 1.5}, {12, 3}, {13, 6}}},
    };
    for (const Case& c : cases) {
        Lateness line;
        double arrived = 0;
        for (double sent = 0; sent < 40; sent += 0.25) {
            const auto delay = std::ranges::find_if(c.delays, [&](const Delay& each) { return sent < each.until; });
            arrived = std::max(arrived, sent + (delay == c.delays.end() ? 0.1 : delay->seconds));
            line.hear(arrived);
            line.believe(arrived, arrived - sent);
            EXPECT_GE(line.at(arrived) + delays::usualPause + 1e-9, arrived - sent) << c.what << ", at " << arrived;
        }
        EXPECT_EQ(line.at(arrived), 0) << c.what;
    }
    double believed = 0;
    Lateness liar;
    for (double now = 0; now < 300; now += 0.25) {
        liar.hear(now);
        liar.believe(now, 7);
        believed += liar.at(now) / 1200;
    }
    EXPECT_LT(believed, 0.8) << "seconds on the average";
}
