#include "game/referee/Firing.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

// A minute of shots that all hit, over a line that stalls for `stall` seconds every 20 seconds.
struct Fighter {
    Rate rate;
    int clip;
    bool loads = true;
    double stall = 0, share = 1;    // of the usual pause, with a card

    int refused = 0, counted = 0;

    void fight() {
        Firing firing;
        Lateness line;
        double next = 0;
        int rounds = clip, waiting = 0;
        for (int tick = 0; tick < 6000; ++tick) {
            const double now = tick * 0.01;
            for (; next <= now; next += share * rate.pause) {
                ++waiting;
                if (!loads || --rounds > 0) continue;
                rounds = clip;
                next += rate.clip;
            }
            if (tick % 2000 > 1000 && tick % 2000 < 1000 + stall * 100) continue;
            line.hear(now);
            for (; waiting > 0; --waiting) firing.hit(0, 1, rate, 1, now, line.at(now)) ? ++counted : ++refused;
        }
    }
};

constexpr Rate doubleBarrel{0.31, 1, 2}, machineGun{0.078, 4 / 101., 4}, rifle{0.093, 2.2 / 38, 2.2};

}

TEST(Firing, NeverRefusesWhoLoadsHisGun) {
    for (double stall : {0., 1., 3.}) {
        for (double share : {1., 0.8}) {
            Fighter fighters[] = {{doubleBarrel, 2}, {machineGun, 101}, {rifle, 38}};
            for (Fighter& fighter : fighters) {
                fighter.stall = stall;
                fighter.share = share;
                fighter.fight();
                EXPECT_EQ(fighter.refused, 0) << fighter.clip << " rounds, a stall of " << stall << " s, share " << share;
            }
        }
    }
}

TEST(Firing, CountsNoMoreHitsWithoutReloads) {
    Fighter honest{doubleBarrel, 2}, cheater{doubleBarrel, 2, false};
    honest.fight();
    cheater.fight();
    EXPECT_LT(cheater.counted, honest.counted * 13 / 10);
}

// With a gun for each shot, a cheater would never have to wait for a reload.
TEST(Firing, LoadsNoGunWhileAnotherOneFires) {
    Firing firing;
    int counted = 0;
    for (int shot = 0; shot < 600; ++shot) counted += firing.hit(0, shot % 2, doubleBarrel, 1, shot * 0.1, 0);
    EXPECT_LT(counted, 55) << "in a minute, in which one gun fires 46 times";
}

// An honest hit that was refused: a mine has set off its neighbour, which was destroyed before the hit of the first one came.
TEST(Harms, EachOfTwoMinesHurtsOnce) {
    Harms harms;
    EXPECT_TRUE(harms.takeBurst(1, {30, 31}, false, 0));
    EXPECT_TRUE(harms.takeBurst(1, {30}, false, 0));
    EXPECT_FALSE(harms.takeBurst(1, {30}, false, 0));
    EXPECT_TRUE(harms.takeBurst(2, {40}, true, 0));
    EXPECT_TRUE(harms.takeBurst(2, {40}, true, 0)) << "the hiding place passes its own hit on";
    EXPECT_FALSE(harms.takeBurst(2, {40}, true, 0));
}
