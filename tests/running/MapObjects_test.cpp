#include "engine/base/maths.h"
#include "tests/net/RelayServer.h"
#include "tests/running/RunningGame.h"

#include <gtest/gtest.h>

#include <memory>
#include <sstream>

using namespace tess;

namespace {

// A player among all kinds of map objects.
struct Visitor {
    explicit Visitor(std::vector<std::string> options = {}) : game("samples/objects", std::move(options)) {
        game.say("until Battle:BattleControllerScript.gameProcess 1 40");
        own = "Player(copy)[1]";
        for (int i = 2; game.say("get " + own + ":PlayerScript.type") != "0"; ++i)
            own = "Player(copy)[" + std::to_string(i) + "]";
    }
    // On the floor of the path, looking to the north or to the south.
    void stand(const std::string& x, const std::string& z, int yaw) {
        game.say("call " + own + " Teleport " + x + ",3.6," + z);
        game.say("set " + own + ":PlayerScript.rotationX " + std::to_string(yaw));
    }
    void use() {
        see("activity:object.active", "true");
        game.say("press F");
        game.say("release F");
    }
    float northing() {
        Vector3 at(0);
        std::istringstream(get(own + ":object.position")) >> at.x >> at.y >> at.z;
        return at.z;
    }
    std::string get(const std::string& field) { return game.say("get " + field); }
    void see(const std::string& field, const std::string& value) { game.say("until " + field + " " + value + " 5"); }

    RunningGame game;
    std::string own;
};

}

TEST(MapObjects, DoorsOpenAndNeverHoldAnybody) {
    Visitor ann;
    ann.stand("15.6", "27", 0);
    ann.use();
    ann.see("DoubleDoor:ItemPropsScript.state", "1");
    ann.see("DoubleDoor/Left:BoxCollider.isTrigger", "false");
    ann.game.say("press W");
    EXPECT_TRUE(soon([&] { return ann.northing() > 29.5f; })) << "one walks through an open door";
    ann.game.say("release W");

    ann.stand("15.5", "29", 0);    // in the middle of it, when it shuts
    ann.game.say("call DoubleDoor ChangeItemState 0");
    ann.game.say("wait 0.6");    // both wings have come to her
    EXPECT_EQ(ann.get("DoubleDoor/Left:BoxCollider.isTrigger"), "true");
    ann.stand("15.5", "33", 180);
    ann.see("DoubleDoor/Left:BoxCollider.isTrigger", "false");
}

TEST(MapObjectsLong, EverybodySeesThemAlikeAlsoWhoComesLate) {
    RelayServer server;
    const std::vector<std::string> there{"--server", "http://127.0.0.1:" + std::to_string(server.port())};
    auto ann = std::make_unique<Visitor>(there);
    Visitor bob(there);
    ann->stand("12", "18", 180);
    ann->use();
    bob.see("RollingDoor:ActionAreaScript.status", "1");
    bob.see("RollingButton:ItemPropsScript.state", "1");
    bob.stand("9", "27", 0);
    bob.use();
    ann->see("Door:ItemPropsScript.state", "1");
    ann.reset();    // she was the master

    Visitor cid(there);
    cid.see("Door:ItemPropsScript.state", "1");
    cid.see("RollingDoor:ActionAreaScript.coordState", "1");
    cid.stand("12", "18", 180);
    cid.use();
    bob.see("RollingDoor:ActionAreaScript.coordState", "0");
}
