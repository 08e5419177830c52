#include "tests/running/RunningGame.h"
#include "tests/services/ServerProcess.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

// Two games and their server, each a process of its own, in the sample where players meet.
class Together : public testing::Test {
protected:
    Together() {
        for (RunningGame* game : {&ann, &bob}) game->say("until Guest(copy)[2]:Guest.jumps 0 20");
    }

    // The name that a game shows for the figure with this number.
    static std::string guest(RunningGame& game, const std::string& id) {
        bool isFirst = game.say("get Guest(copy)[1]:NetworkView.id") == id;
        return isFirst ? "Guest(copy)[1]" : "Guest(copy)[2]";
    }
    // Both figures jump at their owners, and at the other one.
    void jump(const std::string& times) {
        for (const char* id : {"1001", "2001"}) {
            ann.say("call " + guest(ann, id) + " Jump");
            for (RunningGame* game : {&ann, &bob}) game->say("until " + guest(*game, id) + ":Guest.jumps " + times + " 5");
        }
    }

    ServerProcess server;
    RunningGame ann{"samples/realtime", {"--server", server.address("")}};
    RunningGame bob{"samples/realtime", {"--server", server.address("")}};
};

using TogetherLong = Together;

}

TEST_F(Together, GamesSeeEachOthersFigures) {
    jump("1");
    for (RunningGame* game : {&ann, &bob}) game->say("press W");
    ann.say("wait 0.5");    // they walk
    for (RunningGame* game : {&ann, &bob}) game->say("release W");
    auto place = [](RunningGame& game, const std::string& id) {
        Vector3 place;
        std::sscanf(game.say("get " + guest(game, id) + ":object.position").c_str(), "%f %f %f", &place.x, &place.y,
                    &place.z);
        return place;
    };
    for (const char* id : {"1001", "2001"})
        ASSERT_TRUE(soon([&] { return glm::distance(place(ann, id), place(bob, id)) < 0.05f; }));
}

TEST_F(Together, WhoClosesTheGameIsGoneAtOnce) {
    bob.ask("quit");
    ann.await("find Guest(copy)", "Guest(copy)", 2);
}

TEST_F(TogetherLong, ADeadLinkIsMendedAndTheFigureComesBack) {
    jump("1");
    bob.say("cut 8");
    bob.awaitEndOf("Guest(copy)");
    bob.say("until Guest(copy)[2]:Guest.jumps 0 10");
    ann.say("call " + guest(ann, "2001") + " Jump");
    bob.say("until " + guest(bob, "2001") + ":Guest.jumps 1 5");
}
