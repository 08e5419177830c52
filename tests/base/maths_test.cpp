/*
 * Checks rotations, rounding and interpolation; angles are in degrees, and directions are compared
 * with a tolerance.
 */
#include "engine/base/maths.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

void expectNear(Vector3 a, Vector3 b, float tolerance = 1e-3f) {
    EXPECT_LT(glm::length(a - b), tolerance)
        << a.x << ' ' << a.y << ' ' << a.z << " is not " << b.x << ' ' << b.y << ' ' << b.z;
}

}

TEST(Maths, TurnsOfALeftHandedWorld) {
    // A positive yaw turns from forward to the right, and a negative pitch looks up.
    expectNear(rotationFromAngles({0, 90, 0}) * forward, right);
    expectNear(rotationFromAngles({-90, 0, 0}) * forward, up);
    EXPECT_NEAR(yawOf({1, 0, 0}), 90, 1e-4);
}

TEST(Maths, AnglesReadBackAsZeroTo360) {
    // The last case looks straight along the vertical, where yaw and roll turn about the same
    // axis; the whole turn must come back as yaw.
    for (Vector3 angles :
         {Vector3(10, 20, 30), Vector3(350, 270, 5), Vector3(0, 180, 0), Vector3(0, 0, 0), Vector3(90, 45, 0)})
        expectNear(anglesOf(rotationFromAngles(angles)), angles, 0.05f);
    expectNear(anglesOf(rotationFromAngles({-10, -20, 0})), {350, 340, 0}, 0.01f);
}

TEST(Maths, LookRotation) {
    expectNear(lookRotation({1, 0, 0}) * forward, right);
    expectNear(lookRotation({1, 1, 0}) * up, normalized({-1, 1, 0}));
    expectNear(lookRotation(up) * forward, up);
    expectNear(lookRotation(up) * right, right);    // the shortest turn from +z keeps x
    // Opposite directions have no single axis between them, so one must be chosen.
    expectNear(rotationBetween(up, -up) * up, -up);
}

TEST(Maths, HalvesRoundToTheEvenInteger) {
    EXPECT_EQ(roundedToInt(0.5f), 0);
    EXPECT_EQ(roundedToInt(1.5f), 2);
    EXPECT_EQ(roundedToInt(2.5f), 2);
    // Parts are limited to 0 to 1 and then cut, not rounded: 0.999 * 255 is 254.7 and gives 254.
    EXPECT_EQ(toBytes({0.999f, -1, 2, 0.5f}), (Color32{254, 0, 255, 127}));
}

TEST(Maths, TheShorterWayRound) {
    EXPECT_FLOAT_EQ(angleDifference(350, 10), 20);
    EXPECT_FLOAT_EQ(angleDifference(10, 350), -20);
    // The result isn't brought back below 360.
    EXPECT_FLOAT_EQ(lerpAngle(350, 10, 0.5f), 360);
    EXPECT_FLOAT_EQ(moveTowards(1, 5, 10), 5);
    // The share is limited to 1, so 7 gives the end value.
    EXPECT_FLOAT_EQ(lerp(2, 4, 7), 4);
}
