#include "tests/net/RelayServer.h"
#include "tests/running/Fighter.h"

using namespace tess;

namespace {

// A player among all kinds of map objects.
struct Visitor : fight::Player {
    explicit Visitor(std::vector<std::string> options = {})
        : Player(std::make_unique<RunningGame>("samples/objects", std::move(options), fight::withHands)) {
        game.say("until Battle:BattleControllerScript.gameProcess 1 40");
        findOwn();
    }
    // On the floor of the path, looking to the north or to the south.
    void stand(const std::string& x, const std::string& z, int yaw) { Player::stand(x + ",3.6," + z, yaw); }
    // Walks there and uses what stands straight ahead.
    void use(const std::string& x, const std::string& z, const std::string& zAhead) {
        walk(x + ",4," + z);
        Player::use(x + ",5," + zAhead);
    }
    void see(const std::string& field, const std::string& value) { game.say("until " + field + " " + value + " 5"); }
};

}

TEST(MapObjects, DoorsOpenAndNeverHoldAnybody) {
    Visitor ann;
    ann.use("15.6", "27.5", "29");
    ann.see("DoubleDoor:ItemPropsScript.state", "1");
    ann.see("DoubleDoor/Left:BoxCollider.isTrigger", "false");
    ann.game.say("press W");
    ASSERT_TRUE(soon([&] { return ann.place(ann.own).z > 29.5f; })) << "one walks through an open door";
    ann.game.say("release W");

    ann.stand("15.5", "29", 0);    // in the middle of it, when it shuts
    ann.game.say("call DoubleDoor ChangeItemState 0");
    ann.game.say("wait 0.6");    // both wings have come to her
    EXPECT_EQ(ann.game.say("get DoubleDoor/Left:BoxCollider.isTrigger"), "true");
    ann.stand("15.5", "33", 180);
    ann.see("DoubleDoor/Left:BoxCollider.isTrigger", "false");
}

TEST(MapObjects, ANewCarComesAfterTheEndOfTheLastOne) {
    Visitor ann;
    const std::string car = "Car";    // two of them would have no such path
    ann.game.say("set CarPlace:TransportRespawnScript.secToRespawn 0 0 0");
    ann.see(car + ":SimpleCarScript.health", "600");
    ann.game.say("set " + car + ":object.position 33 -300 39");
    ann.see(car + ":SimpleCarScript.isDead", "true");
    ann.see(car + ":SimpleCarScript.health", "600");
}

TEST(MapObjectsLong, EverybodySeesThemAlikeAlsoWhoComesLate) {
    RelayServer server;
    const std::vector<std::string> there{"--server", "http://127.0.0.1:" + std::to_string(server.port())};
    auto ann = std::make_unique<Visitor>(there);
    Visitor bob(there);
    ann->use("12", "18", "16");
    bob.see("RollingDoor:ActionAreaScript.status", "1");
    bob.see("RollingButton:ItemPropsScript.state", "1");
    bob.use("9", "27.5", "29");
    ann->see("Door:ItemPropsScript.state", "1");

    bob.stand("27.5", "12.5", 0);    // in the lift
    ASSERT_TRUE(soon([&] { return bob.place(bob.own).y > 8; }));
    ann->awaitSightOf(bob);
    ann.reset();    // she was the master

    Visitor cid(there);
    cid.see("Door:ItemPropsScript.state", "1");
    cid.see("RollingDoor:ActionAreaScript.coordState", "1");
    cid.use("12", "18", "16");
    bob.see("RollingDoor:ActionAreaScript.coordState", "0");
}
