#include "game/battle/infection.h"

#include "engine/base/Random.h"
#include "game/server/GameRules.h"

#include <gtest/gtest.h>

#include <array>

using namespace tess;

namespace {

constexpr infection::Event events[] = {{60, 0}, {20, 4}, {79, 4}};

}

TEST(Infection, AnEventNeedsItsRollAndItsPeople) {
    struct Case {
        int roll, people;
        size_t event;
    };
    for (const Case& c : {Case{60, 9, 0}, Case{61, 9, 1}, Case{80, 4, 1}, Case{81, 4, 2}, Case{99, 9, 2}, Case{70, 3, 0}})
        EXPECT_EQ(infection::chooseEvent(c.roll, c.people, events, {}), c.event) << c.roll << " with " << c.people;
}

TEST(Infection, TheServerMaySetOtherChancesAndNumbers) {
    GameRules server;
    server.chancToEvent = {10, 20, 30};
    server.maxCountPlayerToEvent = {6, 0};
    EXPECT_EQ(infection::chooseEvent(20, 6, events, server), 1u);
    EXPECT_EQ(infection::chooseEvent(20, 5, events, server), 2u);
    EXPECT_EQ(infection::chooseEvent(61, 9, events, server), 0u) << "no chance reaches the roll";
}

TEST(Infection, TheDiceOfRoundsAreFair) {
    std::array<int, 4> rolls{};
    for (int map = 1'000'000; map < 1'000'100; ++map) {
        for (int round = 1; round <= 20; ++round) ++rolls[static_cast<size_t>(infection::rollOf("q0001A", map, round) / 25)];
    }
    for (int quarter : rolls) EXPECT_NEAR(quarter, 500, 100);
}

TEST(Infection, OneOfSomePlayersBeginsAsAZombie) {
    EXPECT_EQ(infection::firstZombies(6, 3), 2);
    EXPECT_EQ(infection::firstZombies(2, 3), 1);
    EXPECT_EQ(infection::firstZombies(6, 0), 6);
}

TEST(Infection, WhoeverWasSparedForLongIsLikelierToTurn) {
    const infection::Human people[] = {{0, 1}, {0, 2}, {0, 3}};
    Random random(1);
    std::array<int, 3> turned{};
    for (int round = 0; round < 400; ++round) ++turned[infection::chooseZombies(people, 1, random).at(0)];
    EXPECT_GT(turned[2], turned[1]);
    EXPECT_GT(turned[1], turned[0]);
    EXPECT_EQ(infection::chooseZombies(people, 3, random).size(), 3u);
    EXPECT_TRUE(infection::chooseZombies({}, 1, random).empty());
}
