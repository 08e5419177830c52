/*
 * Bakes a small world of blocks into a navigation map, checks what the map answers, and then lets
 * agents walk on it frame by frame. The fixture builds the colliders and the link anew for each
 * test. One test bakes them directly through bakeAll; the others add a NavigationMesh to the scene
 * and let a frame pass before they give a destination. A path is not there at once, so runUntil
 * runs frames until a condition holds or the time is up.
 */
#include "engine/base/Log.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/bake.h"
#include "engine/physics/MeshCollider.h"
#include "tests/physics/BlockGround.h"
#include "tests/physics/PhysicsTest.h"

using namespace tess;

namespace {

// Two floors of 12 by 12 cubes with a gap between them, a wall with a doorway across the first, steps up to a platform, and
// a way over the gap.
class NavigationTest : public PhysicsTest {
protected:
    NavigationTest() {
        BlockGround blocks;
        blocks.fill({0, 0, 0}, {11, 0, 11}, BlockGround::cube);
        // The wall is three blocks high, and the doorway at x 9 takes out the lower two, so one
        // block stays above it.
        blocks.fill({0, 1, 5}, {11, 3, 5}, BlockGround::cube);
        for (int y : {1, 2}) blocks.clear(9, y, 5);
        blocks.fill({0, 1, 8}, {2, 1, 11}, BlockGround::cube);
        blocks.fill({3, 1, 8}, {3, 1, 11}, BlockGround::slab);
        // The first floor ends at x 12 and this one begins at 15, which leaves a gap of 3.
        blocks.fill({15, 0, 0}, {26, 0, 11}, BlockGround::cube);
        solid<MeshCollider>("world", {0, 0, 0}, 8).setMesh(blocks.mesh());
        solid("crate", {6, 1.5f, 2}, 13);    // an item, not ground
        NavigationLink& link = object("jump", {13.5f, 1, 2}).add<NavigationLink>();
        // Both ends are relative to the link's object: 13.5 - 2 = 11.5 and 13.5 + 2 = 15.5, each
        // half a block inside its floor.
        link.from = {-2, 0, 0};
        link.to = {2, 0, 0};
    }

    // Only layers 0 and 8 are taken as ground. The world's mesh is on 8, while the crate on 13 is
    // left out and makes no hole in the map.
    Asset<NavigationMap> bakeAll() {
        std::vector<Object*> objects;
        for (const Ref<Object>& object : world.topLevel()) objects.push_back(object.get());
        return bake(groundOf(objects, layerBit(0) | layerBit(8)));
    }

    NavigationAgent& agent(Vector3 position) { return object("agent", position).add<NavigationAgent>(); }

    // Counts 0.02 s for each frame instead of measuring time. The condition is asked before each
    // frame and once more after the last, so what the last frame brought about still counts. With
    // a condition that is never true this is a plain wait.
    template<class Done>
    bool runUntil(Done done, float seconds) {
        for (float time = 0; time < seconds; time += 0.02f) {
            if (done()) return true;
            frame();
        }
        return done();
    }
};

}

TEST_F(NavigationTest, AMapKnowsTheNearestGroundAndTheWays) {
    Asset<NavigationMap> map = bakeAll();
    auto ground = map->nearest({6, 1.6f, 2}, 1);
    ASSERT_TRUE(ground);
    EXPECT_LT(glm::distance(*ground, Vector3(6, 1, 2)), 0.05f) << "also where an item stands";
    // From x 13.5 both floors are at least 1.5 away, so a reach of 1 finds nothing and a reach of
    // 3 does.
    EXPECT_FALSE(map->nearest({13.5f, 1, 8}, 1)) << "over the gap";
    EXPECT_TRUE(map->nearest({13.5f, 1, 8}, 3));

    // Gives -1 where there is no path, so a missing way fails each of the checks below and is not
    // taken for a length of 0.
    auto length = [&](Vector3 from, Vector3 to) {
        std::vector<Vector3> corners = map->path(from, to);
        float length = corners.empty() ? -1 : 0;
        for (size_t i = 1; i < corners.size(); ++i) length += glm::distance(corners[i - 1], corners[i]);
        return length;
    };
    EXPECT_NEAR(length({1, 1, 1}, {5, 1, 1}), 4, 0.1f);
    // The points are only 3 apart, but the wall is between them: about 7 to the doorway, 7 back,
    // and the passage itself.
    EXPECT_NEAR(length({2, 1, 4}, {2, 1, 7}), 16.1f, 0.5f) << "through the doorway";
    EXPECT_GT(length({6, 1, 10}, {1, 2, 10}), 5) << "up the step";
    // The floors are joined by the link alone, so without it the length would be -1. The straight
    // line is 10.
    EXPECT_GT(length({10, 1, 2}, {20, 1, 2}), 9.5f) << "over the link";

    Bytes stored = map->stored();
    EXPECT_EQ(NavigationMap(stored).path({1, 1, 1}, {5, 1, 1}), map->path({1, 1, 1}, {5, 1, 1}));
    // A map that is short of its last byte must be refused.
    EXPECT_THROW(NavigationMap(Bytes(stored.begin(), stored.end() - 1)), std::runtime_error);
    // Turns over one byte at a time, at each 97th place from 200 on. A damaged map may throw a
    // runtime_error or still give some path; a crash, an endless search or another kind of
    // exception fails the test.
    for (size_t at = 200; at < stored.size(); at += 97) {
        Bytes damaged = stored;
        damaged[at] ^= 0xff;
        try {
            NavigationMap map(damaged);
            map.path({1, 1, 1}, {20, 1, 2});
        } catch (const std::runtime_error&) {
        }
    }
}

TEST_F(NavigationTest, AnAgentWalksToItsDestination) {
    object("ground", {0, 0, 0}).add<NavigationMesh>();
    NavigationAgent& walker = agent({2, 1, 3});
    frame();
    ASSERT_TRUE(walker.isOnMesh());
    walker.setDestination({2, 1, 7});
    EXPECT_TRUE(walker.isPathPending());
    // The path is worked out in later frames, so the agent first reports it as pending and has it
    // a little later.
    EXPECT_TRUE(runUntil([&] { return walker.hasPath() && !walker.isPathPending(); }, 0.5f));
    EXPECT_NEAR(walker.remainingDistance(), 16.5f, 1);

    // One second is enough to reach the full speed of 3.5 and too short to arrive.
    runUntil([&] { return false; }, 1);
    EXPECT_NEAR(glm::length(walker.velocity()), 3.5f, 0.2f);
    EXPECT_NEAR(yawOf(walker.transform().forward()), yawOf(walker.velocity()), 5);
    walker.setStopped(true);
    runUntil([&] { return false; }, 0.5f);
    // Stopping keeps the path, so the agent can go on below without a new destination.
    EXPECT_TRUE(walker.hasPath());
    EXPECT_LT(glm::length(walker.velocity()), 0.1f);
    walker.setStopped(false);
    EXPECT_TRUE(runUntil([&] { return glm::distance(walker.transform().position(), Vector3(2, 1, 7)) < 0.2f; }, 7));
}

TEST_F(NavigationTest, AnAgentCrossesALinkByItself) {
    object("ground", {0, 0, 0}).add<NavigationMesh>();
    NavigationAgent& walker = agent({9, 1, 3});
    frame();
    walker.setDestination({20, 1, 3});
    EXPECT_TRUE(runUntil([&] { return glm::distance(walker.transform().position(), Vector3(20, 1, 3)) < 0.2f; }, 7));
}

TEST_F(NavigationTest, AnAgentThatWasSwitchedOffContinuesFromItsObjectsPlace) {
    object("ground", {0, 0, 0}).add<NavigationMesh>();
    NavigationAgent& walker = agent({2, 1, 3});
    frame();
    walker.setEnabled(false);
    int errors = 0;
    // The receiver refers to the local counter, so it is taken away again right after the one call
    // it watches.
    setLogReceiver([&](const std::string&, const std::string&, LogKind kind) { errors += kind == LogKind::error; });
    walker.setDestination({9, 1, 3});
    setLogReceiver({});
    EXPECT_EQ(errors, 1);
    // A destination given to an agent that is off is reported as an error and not kept.
    EXPECT_EQ(walker.destination(), Vector3(0));

    // The place is 0.3 above the floor. When switched on, the agent starts from its object's
    // position and settles on the ground below it.
    walker.transform().setPosition({20, 1.3f, 3});
    walker.setEnabled(true);
    EXPECT_LT(glm::distance(walker.simulatedPosition(), Vector3(20, 1, 3)), 0.05f);
    walker.setDestination({24, 1, 3});
    runUntil([&] { return false; }, 1);
    EXPECT_GT(walker.transform().position().x, 22);

    walker.setEnabled(false);
    walker.transform().setPosition({13.5f, 1, 8});
    walker.setEnabled(true);
    EXPECT_FALSE(walker.isOnMesh()) << "over the gap";
}

TEST_F(NavigationTest, AMapAndItsAgentsAreSwitchedOffAndOnTogether) {
    Object& map = object("map", {0, 0, 0});
    map.add<NavigationMesh>();
    NavigationAgent& walker = agent({2, 1, 3});
    // As a child of the map's object, the agent goes off and on with it in one call. It must find
    // the mesh again whichever of the two is switched first.
    walker.object().setParent(&map);
    frame();
    ASSERT_TRUE(walker.isOnMesh());
    map.setActive(false);
    EXPECT_FALSE(walker.isOnMesh());
    map.setActive(true);
    walker.setDestination({9, 1, 3});
    runUntil([&] { return false; }, 1);
    EXPECT_GT(walker.transform().position().x, 4);
}

TEST_F(NavigationTest, ABotReadsAndWritesTheSimulatedPosition) {
    object("ground", {0, 0, 0}).add<NavigationMesh>();
    NavigationAgent& walker = agent({2, 1, 3});
    // With both off the agent leaves its object alone: the object stays at {2, 1, 3} while the
    // simulated position walks on.
    walker.updatePosition = walker.updateRotation = false;
    frame();
    walker.setDestination({9, 1, 3});
    runUntil([&] { return false; }, 1);
    EXPECT_EQ(walker.transform().position(), Vector3(2, 1, 3));
    EXPECT_GT(walker.simulatedPosition().x, 4);
    // Writing the position does not drop the destination. From here it is about 6 to the goal, and
    // the agent halts 2 before it, well within the 4 seconds.
    walker.setSimulatedPosition({3, 1, 2});
    EXPECT_LT(glm::distance(walker.simulatedPosition(), Vector3(3, 1, 2)), 0.05f);
    walker.stoppingDistance = 2;
    runUntil([&] { return false; }, 4);
    EXPECT_NEAR(glm::distance(walker.simulatedPosition(), Vector3(9, 1, 3)), 2, 0.4f)
        << "it still goes there, and stops before it";
}

TEST_F(NavigationTest, ABotThatFallsOffALedgeFindsItsWayAgain) {
    object("ground", {0, 0, 0}).add<NavigationMesh>();
    NavigationAgent& walker = agent({2, 1, 3});
    walker.updatePosition = walker.updateRotation = false;
    frame();
    walker.setDestination({9, 1, 3});
    runUntil([&] { return walker.hasPath(); }, 0.5f);
    // Writes places up to 3 above the floor, as a falling body would. At each of them the agent
    // must keep its path or be looking for a new one.
    for (float height = 4; height > 1; height -= 0.3f) {
        walker.setSimulatedPosition({4, height, 3});
        EXPECT_TRUE(walker.hasPath() || walker.isPathPending());
        frame();
    }
    // There is no ground near this place, so it is not taken: the agent stays near {4, 1, 3} and
    // walks on from there.
    walker.setSimulatedPosition({13.5f, 1, 8});
    EXPECT_LT(glm::distance(walker.simulatedPosition(), Vector3(4, 1, 3)), 0.5f) << "over the gap is no ground";
    EXPECT_TRUE(runUntil([&] { return glm::distance(walker.simulatedPosition(), Vector3(9, 1, 3)) < 0.2f; }, 3));

    walker.setDestination({20, 1, 3});
    // The floor ends at x 12, so past 12.5 the agent is on the link. A position written then must
    // end the crossing and not be overrun by it.
    runUntil([&] { return walker.simulatedPosition().x > 12.5f; }, 3);
    walker.setSimulatedPosition({9, 1, 3});
    frame();
    EXPECT_NEAR(walker.simulatedPosition().x, 9, 0.3f) << "taken off a link";
}

TEST_F(NavigationTest, AHordeStandsAroundItsPrey) {
    object("ground", {0, 0, 0}).add<NavigationMesh>();
    std::vector<NavigationAgent*> horde;
    for (int i = 0; i < 60; ++i) {
        // Five rows of twelve, 0.9 apart. With a radius of 0.4 each is 0.8 wide, so none overlap
        // at the start.
        NavigationAgent& one = agent({15.5f + float(i % 12) * 0.9f, 1, 0.5f + float(i / 12) * 0.9f});
        one.radius = 0.4f;
        one.stoppingDistance = 1.2f;
        horde.push_back(&one);
    }
    frame();
    for (int second = 0; second < 8; ++second) {
        // The same destination is given again each second, and the crowd must gather and keep
        // apart all the same.
        for (NavigationAgent* one : horde) one->setDestination({21, 1, 7});
        runUntil([] { return false; }, 1);
    }
    int pressed = 0, near = 0;
    for (NavigationAgent* one : horde) {
        Vector3 place = one->transform().position();
        near += glm::distance(place, Vector3(21, 1, 7)) < 2;
        // Comparing the addresses counts each pair once and leaves out an agent paired with
        // itself.
        for (NavigationAgent* other : horde)
            pressed += one < other && glm::distance(place, other->transform().position()) < 0.4f;
    }
    EXPECT_GT(near, 8);
    EXPECT_LT(pressed, 5) << "pairs closer than half their width";
}
