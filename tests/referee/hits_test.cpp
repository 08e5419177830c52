#include "game/referee/HazardReferee.h"
#include "game/referee/Victim.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

// A wall without an end, at x = 10.
bool isFree(Vector3 from, Vector3 to) { return (from.x < 10) == (to.x < 10); }
bool isOpen(Vector3, Vector3) { return true; }

}

TEST(ShotReferee, JudgesByWaysAndWalls) {
    struct Case {
        const char* what;
        std::string shooter, victim;
        float reach;
        double late;
        bool hasWall, isPossible;
    };
    const Case cases[] = {
        {"a shot over the yard", "-1 0 0 0, 0 1 0 0", "0 60 0 0", 300, 0, false, true},
        {"a knife from afar", "-1 0 0 0, 0 1 0 0", "-3 30 0 0, 0 30 0 0", 2, 0, false, false},
        {"a knife where the victim was on the shooter's screen", "0 0 0 0", "-4 2 0 0, -1 6 0 0, 0 13 0 0", 2, 0, false,
         true},
        {"a knife where the victim was long ago", "0 0 0 0", "-9 2 0 0, -6 30 0 0, 0 30 0 0", 2, 0, false, false},
        {"the same over a line that was silent since", "0 0 0 0", "-9 2 0 0, -6 30 0 0, 0 30 0 0", 2, 6, false, true},
        {"through a wall", "-3 0 0 0, 0 0 0 0", "-3 20 0 0, 0 20 0 0", 300, 0, true, false},
        {"at a victim who has just gone behind the wall", "-3 0 0 0, 0 0 0 0", "-3 8 0 0, -1 12 0 0, 0 20 0 0", 300, 0, true,
         true},
        {"through a wall, by somebody who stalls on purpose", "-9 0 0 0, 0 0 0 0 ~5", "-9 20 0 0, 0 20 0 0", 300, 5, true,
         false},
        {"by somebody who has just jumped there", "-0.25 90 0 0, 0 0 0 0", "0 3 0 0", 300, 0, false, false},
    };
    for (const Case& c : cases) {
        const Way shooter = Way::read(c.shooter), victim = Way::read(c.victim);
        const ShotReferee referee{shooter, victim, 0, c.late, -2 - c.late};
        const std::string objection =
            referee.objectionToPlace(c.reach) + referee.objectionToSight(1.5f, c.hasWall ? isFree : isOpen);
        EXPECT_EQ(objection.empty(), c.isPossible) << c.what << ": " << objection;
    }
}

// As a slow line has shown it in a battle: the car has turned behind a wall before the news of the shot came.
TEST(ShotReferee, HitsACarWhereItsShooterHasSeenIt) {
    const Way shooter = Way::read("-0.35 1.66 7.5 4.8, -0.1 0.45 7.5 5.28");
    const Victim car = Victim::thing(30, Way::read("-1.6 8 7.5 11, -1.2 12 7.5 11, -0.8 17 7.5 12"), {21, 7.5, 14}, 0, 0);
    EXPECT_EQ((ShotReferee{shooter, car.way, 0, 0.2, car.since}.objectionToSight(car.stride, isFree)), "");
    EXPECT_NE((ShotReferee{shooter, car.way, 0, 0.2, 0}.objectionToSight(car.stride, isFree)), "");
}

TEST(HazardReferee, ABurstHurtsNearItsPlaceAndNotBehindAWall) {
    struct Case {
        const char* what;
        std::string flight;
        Vector3 burst;
        std::string victim;
        bool isPossible;
    };
    const Case cases[] = {
        {"at the victim's feet", "-2 0 0 0, -1 5 0 0, 0 9 0 0", {9, 0, 0}, "0 8 0 0", true},
        {"behind the wall", "-2 0 0 0, -1 5 0 0, 0 9 0 0", {9, 0, 0}, "0 12 0 0", false},
        {"too far away", "-2 0 0 0, -1 5 0 0, 0 9 0 0", {9, 0, 0}, "0 -9 0 0", false},
        {"where it hasn't been", "-2 0 0 0, 0 0 0 0", {-30, 0, 0}, "0 -30 0 0", false},
        {"on a victim that has just appeared", "-2 0 0 0, 0 0 0 0", {0, 0, 0}, "", true},
    };
    for (const Case& c : cases) {
        Flight flight;
        flight.radius = 6;
        flight.way = Way::read(c.flight);
        flight.burst({0, c.burst}, isOpen);
        const Way victim = Way::read(c.victim);
        const std::string objection = HazardReferee{victim, 0, -2, isFree}.objectionToBlast(flight);
        EXPECT_EQ(objection.empty(), c.isPossible) << c.what << ": " << objection;
    }
}

// An honest hit that was refused: only for one moment, the victim ran towards the open side of the wall, and its copy ran on.
TEST(HazardReferee, ABurstHurtsACopyThatRunsOnBesideAWall) {
    const Way victim =
        Way::read("-2.64 18.05 11.5 34.49, -2.43 19.83 11.5 34.07, -2.19 20.74 11.5 33.85, -1.94 21.17 11.5 33.73, "
                  "-1.73 20.26 11.5 33.59, -1.52 19.39 11.5 33.82, -1.32 18.98 11.5 33.87, -1.11 18.06 11.5 33.87, "
                  "-0.75 17.47 11.5 33.87, -0.48 17.48 11.5 33.87, -0.26 18.8 11.5 34.33, -0.01 20.1 11.5 34.33, "
                  "0 21.06 11.5 34.3");
    const Sight isBesideTheWall = [](Vector3 from, Vector3 to) {
        return (from.x < 16.5f) == (to.x < 16.5f) || from.z > 33.5f;
    };
    Flight flight;
    flight.radius = 6;
    flight.way = Way::read("-0.17 15.91 11.58 32.81");
    ASSERT_TRUE(flight.burst({0, {15.91f, 11.58f, 32.81f}}, isOpen));
    for (const double since : {-2.5, -2.2, -2.0})
        EXPECT_EQ((HazardReferee{victim, 0, since, isBesideTheWall}.objectionToBlast(flight)), "") << since;
}

TEST(HazardReferee, ATurretHitsACopyThatStandsStill) {
    const Hazard::Harm turret{.cause = -4, .damage = 10, .reach = 45, .pause = 0.2f};
    for (const auto& [way, isPossible] :
         {std::pair{"-9 8 0 0, -3.5 12 0 0, 0 14 0 0", true}, {"-9 8 0 0, -6 12 0 0, 0 14 0 0", false}}) {
        const Way victim = Way::read(way);
        EXPECT_EQ((HazardReferee{victim, 0, -2, isFree}.objectionToHarm(turret, zero, 10).empty()), isPossible) << way;
    }
}

TEST(HazardReferee, ABurstOnALandingHurtsAHeadThatLooksOverItsEdge) {
    const Sight isAboveTheLanding = [](Vector3 from, Vector3 to) { return from.y > 0 && to.y > 0; };
    Flight flight;
    flight.radius = 6;
    flight.way = Way::read("-2 0 0.1 0");
    ASSERT_TRUE(flight.burst({0, {0, 0.1f, 0}}, isOpen));
    for (const auto& [victim, isPossible] : {std::pair{"0 0 -1.4 3", true}, {"0 0 -3 3", false}}) {
        const Way way = Way::read(victim);
        EXPECT_EQ((HazardReferee{way, 0, -2, isAboveTheLanding}.objectionToBlast(flight).empty()), isPossible) << victim;
    }
}

// The thrower's client tells the way of a grenade, and a changed program steers it.
TEST(Flight, BurstsOnlyWhereAThrowCanBringIt) {
    struct Case {
        const char* what;
        std::string way;
        Vector3 burst;
        bool isPossible;
    };
    const Case cases[] = {
        {"a throw", "-3 0 1 0, -2.75 0 3 5, -2.5 0 4 10, -2 0 4 20, -1 0 0 30", {0, 0, 32}, true},
        {"from a tower", "-3 0 60 0, -2 0 55 18, -1 0 30 34, -0.2 0 6 42", {0, 0, 44}, true},
        {"over a stalled line", "-0.1 0 1 0 ~4, 0 0 0 40 ~4", {0, 0, 40}, true},
        {"over the wall", "-2 5 1 0, -1.75 8 9 0, -1.5 11 9 0, -1.25 14 3 0", {15, 0, 0}, true},
        {"under somebody's feet", "-2 0 1 0, -1 0 0 10, -0.3 0 0 10", {0, -0.2f, 10}, true},
        {"below the floor", "-2 0 1 0, -1 0 0 10, -0.3 0 0 10", {0, -2, 10}, false},
        {"through the wall", "-2 0 1 0, -1.5 6 1 0, -1 13 1 0", {15, 0, 0}, false},
        {"faster than any throw", "-1 0 1 0, -0.5 0 1 30, 0 0 1 60", {0, 0, 60}, false},
        {"up onto a roof far above", "-1 0 1 0, -0.5 0 30 0, 0 0 50 0", {0, 50, 0}, false},
        {"long after its time", "-9 0 1 0, -8 0 0 20, -1 0 0 30", {0, 0, 32}, false},
    };
    const Sight wall = [](Vector3 from, Vector3 to) {
        const bool isThroughFloor = (from.y < 0) != (to.y < 0);
        return !isThroughFloor && (isFree(from, to) || std::min(from.y, to.y) > 8);
    };
    for (const Case& c : cases) {
        Flight flight;
        flight.fastest = 20;
        flight.lasts = 3;
        flight.way = Way::read(c.way);
        EXPECT_EQ(flight.burst({0, c.burst}, wall), c.isPossible) << c.what;
    }
}

TEST(Flight, ABurstPushesGrenadesOfTheSameMember) {
    for (const int member : {1, 2}) {
        Flights flights;
        Flight first, second;
        first.member = 1;
        second.member = member;
        first.radius = 6;
        second.fastest = 20;
        first.way = Way::read("-3 0 0 0, -1 0 0 9");
        second.way = Way::read("-2 0 0 0, -1 0 0 12");
        const auto burst = flights.begin(first), pushed = flights.begin(second);
        ASSERT_TRUE(burst->burst({-1, {0, 0, 10}}, isOpen));
        flights.pushedBy(*burst);
        pushed->way.add({-0.5, {0, 0, 36}});
        EXPECT_EQ(pushed->burst({0, {0, 0, 60}}, isOpen), member == 1) << pushed->objection();
    }
}

TEST(HazardReferee, AGrenadeBurstsAndHurtsOnce) {
    Flight flight;
    flight.way = Way::read("-1 0 0 0, 0 5 0 0");
    EXPECT_TRUE(flight.burst({0, {6, 0, 0}}, isOpen));
    EXPECT_FALSE(flight.burst({0, {6, 0, 0}}, isOpen));
    EXPECT_TRUE(flight.hurts(2001, false));
    EXPECT_FALSE(flight.hurts(2001, false));
    EXPECT_TRUE(flight.hurts(3001, true));
    EXPECT_TRUE(flight.hurts(3001, true)) << "the hiding place passes its own hit on";
}

TEST(HazardReferee, ARocketHurtsAlongItsWayAndAheadOfIt) {
    Flight rocket;
    rocket.radius = 6;
    rocket.velocity = {0, 0, 38};
    rocket.way = Way::read("0 0 0 0");
    for (const auto& [z, late, isPossible] :
         {std::tuple{20, 0.0, true}, {60, 0.0, false}, {60, 2.0, true}, {-30, 2.0, false}}) {
        Way victim;
        victim.add({0, Vector3(0, 0, z)});
        EXPECT_EQ((HazardReferee{victim, late, -2, isOpen}.objectionToBlast(rocket).empty()), isPossible) << z;
    }
}
