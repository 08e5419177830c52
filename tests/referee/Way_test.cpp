#include "game/referee/Way.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

struct Case {
    const char* what;
    std::string way;    // times and places, as a refusal in a log shows them
    bool hasJumped;
};

// Goes on in equal steps, four times a second.
std::string steps(int count, Vector3 step, double pause = 0.25) {
    Way way;
    for (int i = 0; i < count; ++i) way.add({(i + 1 - count) * pause, static_cast<float>(i) * step});
    return way.table(0);
}

}

TEST(Way, KnowsAJumpFromARun) {
    const Case cases[] = {
        {"a sprint", steps(40, {2.3f, 0, 0.5f}), false},
        {"a sprint with a card", steps(40, {3, 0, 0}), false},
        {"an air shaft with the jump key held", steps(12, {0, 2.75f, 0}), false},
        {"a fall from a tower", "-1 5 32 5, -0.75 5 27 5, -0.5 5 20 5, -0.25 5 12 5, 0 5 3 5", false},
        {"a line that was silent for five seconds", "-5 0 0 0, 0 45 0 0 ~5", false},
        {"a ride in a car", "-0.75 0 0 0 o, -0.5 9 0 0 o, -0.25 18 0 0 o, 0 27 0 0 o", false},
        {"a car that flies across the map", "-0.5 0 0 0 o, -0.25 45 0 0 o, 0 90 0 0 o", true},
        {"a hanging game that goes on", "-3 0 0 0, -0.5 0.5 0 0 ~2.25, -0.25 6 0 0", false},
        {"a new life", "-1 0 0 0, 0 90 0 0 !", false},
        {"a jump across the map", "-0.25 0 0 0, 0 50 0 0", true},
        {"a moment later", "-2.25 0 0 0, -2 50 0 0", true},
        {"after the time of a walk there", "-6.25 0 0 0, -6 50 0 0", false},
        {"a jump onto a roof", "-0.25 0 0 0, 0 0 30 0", true},
        {"a jump through all floors", "-0.25 0 60 0, 0 0 0 0", true},
        {"small jumps in a row", steps(12, {7, 0, 0}), true},
        {"small jumps with short rests", steps(12, {24, 0, 0}, 1), true},
        {"a jump each three seconds, with a rest that is too short for each", steps(6, {30, 0, 0}, 3) + ", 2.8 150 0 0",
         true},
        {"a jump to the other side of a long wall", "-3 0 0 0, -2.8 20 0 0 =9", true},
        {"after the time of a walk around it", "-9.5 0 0 0, -9.3 20 0 0 =9", false},
        {"a short jump after a rest", "-3 0 0 0, -0.5 12 0 0 =4", true},
        {"eight metres after a rest", "-9 0 0 0, -2 8 0 0", true},
        {"a step after a rest", "-9 0 0 0, 0 3 0 0", false},
        {"there and back", "-2 0 0 0, -1.75 60 0 0, -1.5 0 0 0", true},
        {"a step through a wall", "-1 0 0 0, -0.5 2 0 0 #", true},
        {"a jump before a new life", "-2 0 0 0, -1.75 90 0 0, -1 5 0 5 !", false},
    };
    for (const Case& c : cases) EXPECT_EQ(Way::read(c.way).hasJumped(0), c.hasJumped) << c.what << ": " << c.way;
}

TEST(Way, SavesNothingForALeapOutOfAShakingCar) {
    Way way;
    for (int frame = -600; frame < 0; ++frame)
        way.add({.time = frame / 60.0, .place = {frame % 2 * 0.1f, 0, 0}, .late = 0.6, .isRidden = true});
    way.add({.time = 0.25, .place = {150, 0, 0}, .isRidden = true});
    EXPECT_TRUE(way.hasJumped(0.25));
}

TEST(Way, LeadsAroundCornersAndNotThroughWalls) {
    // A wall along x = 0 that ends at z = 0.
    const Sight isFree = [](Vector3 from, Vector3 to) {
        if ((from.x < 0) == (to.x < 0)) return true;
        return from.z + (to.z - from.z) * (0 - from.x) / (to.x - from.x) > 0;
    };
    EXPECT_TRUE(isWalkable({-1, 0, -0.5f}, {1, 0, -0.5f}, 4, isFree));
    EXPECT_FALSE(isWalkable({-1, 0, -6}, {1, 0, -6}, 4, isFree));
}

TEST(Way, ATableReadsAsItWasWritten) {
    const std::string table = "-2.5 1 2.25 3, -1 4 5 6 ~1.5, -0.5 4 5 7 #, -0.4 9 5 7 o, -0.25 40 5 7 =12.5, 0 70 8 9 !";
    EXPECT_EQ(Way::read(table).table(0), table);
}

TEST(Way, RemembersThePlacesOfTheLastSeconds) {
    const Way way = Way::read("-9 0 0 0, -4 10 0 0, -1 20 0 0");
    EXPECT_EQ(way.distanceTo({10, 0, 3}, -2), 3) << "the avatar stood there until a second ago";
    EXPECT_EQ(way.distanceTo({0, 0, 0}, -2), 10);
    EXPECT_TRUE(way.hasStayed({15, 0, 0}, 6, 3, 0));
    EXPECT_FALSE(way.hasStayed({20, 0, 0}, 6, 5, 0));
}
