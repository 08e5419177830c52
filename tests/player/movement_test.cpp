#include "game/player/movement.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace tess;
using namespace tess::movement;

namespace {

constexpr Speeds speeds{.run = 5, .sprint = 10, .strafe = 4, .walk = 3, .climb = 6};
constexpr float gravity = -15;

struct Case {
    const char* what;
    CubePhys matter;
    bool grounded;
    Vector3 before;
    Controls controls;
    Vector3 after;
    bool aims = false;
};

}

TEST(Movement, FollowsFromControlsAndMatter) {
    const Vector3 flying{1, -7, 2};
    const Case cases[] = {
        {"runs with the stick", CubePhys::air, true, {}, {.stick = {0, 0.5f}, .forward = true}, {0, 0, 2.5f}},
        {"runs back", CubePhys::air, true, {}, {.stick = {0, -1}, .backward = true}, {0, 0, -5}},
        {"sprints", CubePhys::solid, true, {}, {.stick = {0, 1}, .forward = true, .sprint = true}, {0, 0, 10}},
        {"steers in the air and falls on", CubePhys::air, false, flying, {.stick = {1, 0}, .right = true}, {4, -7, 0}},
        {"crouches no faster than it walks",
         CubePhys::air,
         true,
         {},
         {.stick = {0, 1}, .forward = true, .down = true},
         {0, 0, 3}},
        {"crouches where it is", CubePhys::air, true, {}, {.down = true}, {}},
        {"aims while it walks", CubePhys::air, true, {}, {.stick = {0, 0.5f}, .forward = true}, {0, 0, 1.5f}, true},
        {"sinks", CubePhys::water, false, flying, {}, {0, -5, 0}},
        {"stands on the bottom", CubePhys::water, true, {}, {}, {}},
        {"swims up and on", CubePhys::water, false, {}, {.stick = {0, 1}, .forward = true, .jump = true}, {0, 3.6f, 2.5f}},
        {"hangs on a ladder", CubePhys::ledder, false, flying, {}, {}},
        {"climbs down", CubePhys::ledder, false, {}, {.down = true}, {0, -3.6f, 0}},
        {"is lifted", CubePhys::liftOn, false, {}, {}, {0, 5, 0}},
        {"slides on", CubePhys::ice, true, flying, {.stick = {0, -1}, .backward = true}, flying},
    };
    for (const Case& c : cases) {
        Vector3 after = steer({c.matter, c.grounded, false, c.before, false, c.aims}, c.controls, speeds, gravity);
        EXPECT_LT(glm::distance(after, c.after), 1e-4f) << c.what << ": " << after.x << ' ' << after.y << ' ' << after.z;
    }
    Vector3 off = steer({CubePhys::ice, true, false, {}, true}, {.stick = {0, 1}, .forward = true}, speeds, gravity);
    EXPECT_EQ(off, Vector3(0, 0, 5)) << "whoever came to a stop on ice gets off it";
}

TEST(Movement, AWallGivesOneMoreJumpToTheQuick) {
    EXPECT_TRUE(canJump(true, false, 0, 1));
    EXPECT_FALSE(canJump(false, true, 0, 1));
    EXPECT_TRUE(canJump(false, true, 0, 0.8f));
    EXPECT_FALSE(canJump(false, false, 0, 0.8f));
    EXPECT_FALSE(canJump(false, true, 1, 0.8f));
}

TEST(Movement, OnlyHardLandingsHurt) {
    EXPECT_EQ(fallDamage(-10, 10, 10, 0), 0);
    EXPECT_EQ(fallDamage(-10.01f, 10, 10, 0), 0);
    EXPECT_EQ(fallDamage(-13, 10, 10, 0), 30);
    EXPECT_EQ(fallDamage(-13, 10, 10, 0.5f), 15);
    EXPECT_EQ(fallDamage(-13, 10, 10, 1), 0);
}

// Records come unevenly and late, as they do.
TEST(Movement, OthersGlide) {
    const Vector3 velocity{0, 0, 8};
    const float frame = 1 / 60.f, delay = 0.06f;
    Vector3 place(0), told(0);
    float next = 0;
    for (int i = 0; i < 600; ++i) {
        float now = static_cast<float>(i) * frame;
        if (now >= next) {
            next += 0.25f + static_cast<float>(i % 3 - 1) * 0.03f;
            told = velocity * (now - delay);
        }
        Vector3 way = glide(place, told, velocity * frame, frame);
        place += way;
        if (now < 2) continue;
        EXPECT_NEAR(way.z / frame, velocity.z, 0.4f);
        EXPECT_NEAR(place.z, velocity.z * now, 0.6f);
    }
}
