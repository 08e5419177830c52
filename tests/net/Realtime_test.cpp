#include "engine/base/Log.h"
#include "tests/net/LocalConnection.h"
#include "tests/net/TestPlayer.h"
#include "tests/scene/SceneTest.h"

#include <gmock/gmock.h>

#include <random>
#include <set>

using namespace tess;

namespace {

class RealtimeTest : public SceneTest {
protected:
    RealtimeTest() {
        setLogEcho(LogEcho::nothing);
        options.lobbyKeys = {"m"};
    }

    TestPlayer& connect(const std::string& name, int account = 0) {
        if (!account) account = static_cast<int>(players.size()) + 1;
        auto& player = *players.emplace_back(std::make_unique<TestPlayer>(name, account));
        player.realtime.connector = [&, key = &player](const RelayAddress&) {
            auto connection = std::make_unique<LocalConnection>(relay);
            connections[key] = connection.get();
            return connection;
        };
        player.realtime.connect("1");
        settle();
        return player;
    }
    // Connected and in the one room.
    TestPlayer& enter(const std::string& name) {
        TestPlayer& player = connect(name);
        player.realtime.joinOrCreateRoom("room", options);
        settle();
        for (auto& each : players) each->take();
        return player;
    }
    TestPlayer& alone(const std::string& name) {
        TestPlayer& player = *players.emplace_back(std::make_unique<TestPlayer>(name, 1));
        player.realtime.setOfflineMode(true);
        player.realtime.createRoom("room", options);
        player.take();
        return player;
    }
    void settle() {
        for (int i = 0; i < 4; ++i) {
            for (auto& player : players) player->realtime.dispatch();
            relay.tick();
        }
        world.removeDestroyed();
    }
    void pass(double seconds) {
        for (double end = now + seconds; now < end; now += 1) {
            for (auto& player : players) {
                if (player->realtime.connected()) connections[player.get()]->send({});
            }
            relay.tick();
        }
        settle();
    }

    double now = 0;
    Relay relay{[](const std::string& id, auto&, auto&) { return std::optional<int64_t>(std::stoll(id)); },
                [this] { return now; }};
    std::vector<std::unique_ptr<TestPlayer>> players;
    std::map<const TestPlayer*, LocalConnection*> connections;
    RoomOptions options;
};

}

TEST_F(RealtimeTest, ARoomIsCreatedListedJoinedAndLeft) {
    TestPlayer& ann = connect("ann");
    TestPlayer& bob = connect("bob");
    EXPECT_EQ(ann.take(), "connected; ");
    EXPECT_STREQ(ann.realtime.stateName(), "in lobby");
    EXPECT_TRUE(bob.realtime.roomList()->empty());

    ann.realtime.player().properties.set("@name", "Ann");
    options.properties = {{"m", int64_t(7)}, {"mcfg", {}}, {"hidden", 1}};
    ann.realtime.joinOrCreateRoom("room", options);
    EXPECT_FALSE(ann.realtime.joinRoom("other")) << "one at a time";
    settle();
    EXPECT_EQ(ann.take(), "created; joined; ");
    EXPECT_FALSE(ann.realtime.roomList());
    EXPECT_EQ(ann.realtime.room()->properties["hidden"], Value(1));
    EXPECT_FALSE(ann.realtime.room()->properties.contains("mcfg")) << "none is absent";

    pass(1);
    const ListedRoom& listed = bob.realtime.roomList()->at(0);
    EXPECT_EQ(listed.name, "room");
    EXPECT_EQ(listed.count, 1);
    EXPECT_EQ(listed.properties, (Table{{"m", int64_t(7)}}));
    EXPECT_TRUE(bob.realtime.findFriends({"1"}));
    EXPECT_FALSE(bob.realtime.findFriends({"1"}));
    settle();
    EXPECT_EQ(bob.realtime.friends().at(0).room, "room");

    bob.take();
    bob.realtime.joinRoom("nowhere");
    settle();
    bob.realtime.joinRoom("room");
    settle();
    EXPECT_EQ(bob.take(), "joinFailed; joined; ");
    EXPECT_EQ(ann.take(), "+bob; ");
    auto players = bob.realtime.players();
    ASSERT_EQ(players.size(), 2u);
    EXPECT_EQ(players[0]->properties["@name"], "Ann");
    EXPECT_TRUE(players[0]->isMaster() && players[1]->isLocal());

    ann.realtime.leaveRoom();
    ann.realtime.leaveRoom();
    EXPECT_FALSE(ann.realtime.room());
    settle();
    EXPECT_EQ(ann.take(), "left; ");
    EXPECT_EQ(bob.take(), "-ann; master bob; ");
    EXPECT_TRUE(ann.realtime.roomList());
}

TEST_F(RealtimeTest, ThoseWhoWantTheSameMeetUntilTheRoomHasChanged) {
    options.properties = {{"m", 7}};
    options.purpose = "war";
    TestPlayer* players[] = {&connect("ann"), &connect("bob"), &connect("cid")};
    auto enter = [&](TestPlayer& player, const std::string& name) {
        player.realtime.joinOrCreateRoom(name, options);
        settle();
        return player.realtime.room()->name();
    };
    EXPECT_EQ(enter(*players[0], "first"), "first");
    EXPECT_EQ(enter(*players[1], "second"), "first");
    players[0]->realtime.room()->set({{"m", 8}});
    settle();
    EXPECT_EQ(enter(*players[2], "third"), "third");
}

TEST_F(RealtimeTest, ARoomWithAPasswordTakesWhoKnowsIt) {
    TestPlayer& ann = connect("ann");
    TestPlayer& bob = connect("bob");
    options.password = "sesame";
    ann.realtime.createRoom("room", options);
    settle();
    bob.take();
    for (const char* typed : {"", "Sesame", "sesame"}) {
        bob.realtime.joinRoom("room", typed);
        settle();
    }
    EXPECT_EQ(bob.take(), "joinFailed; joinFailed; joined; ");
}

TEST_F(RealtimeTest, AStoppedQueueHoldsEverythingBackInOrder) {
    TestPlayer& ann = enter("ann");
    Ref<Puppet> own = ann.create();
    own->get<NetworkView>()->call("_Say", To::allBuffered, "early", int16_t(1));
    TestPlayer& bob = connect("bob");
    bob.whenJoined = [&] { bob.realtime.queueRunning = false; };
    bob.take();
    bob.realtime.joinRoom("room");
    settle();
    own->get<NetworkView>()->call("_Say", To::all, "late", int16_t(2));
    ann.realtime.room()->set({{"state", 1}});
    ann.realtime.flush();
    connections[&bob]->breakOff();
    settle();
    EXPECT_EQ(bob.take(), "joined; ");
    EXPECT_EQ(bob.objects(), "");

    std::string heard;
    bob.whenDisconnected = [&] { heard = bob.objects(); };
    bob.realtime.queueRunning = true;
    bob.realtime.dispatch();
    EXPECT_EQ(bob.take(), "room[state: 1]; failed 2; disconnected; ");
    EXPECT_EQ(heard, "") << "the objects are gone when the loss is told";
    EXPECT_EQ(own->heard, "created 1001 mine none; ann early1; ann late2; ");
}

TEST_F(RealtimeTest, APropertyWriteIsToldInsideTheCallAndOnceForEachWriteElsewhere) {
    for (bool offline : {true, false}) {
        TestPlayer& ann = offline ? alone("ann") : enter("ann");
        ann.realtime.room()->properties.set("state", 5);    // edited in place before, as the game does
        ann.realtime.room()->set({{"state", 5}, {"gone", {}}});
        EXPECT_EQ(ann.take(), "room[gone: none, state: 5]; ");
        ann.realtime.player().set({{"@hp", 1}});
        EXPECT_EQ(ann.take(), "ann[@hp: 1]; ");
        settle();
        EXPECT_EQ(ann.take(), "");
    }
    TestPlayer& ann = *players.back();
    TestPlayer& bob = enter("bob");
    ann.realtime.room()->set({{"state", 3}});
    ann.realtime.room()->set({{"state", 5}, {"timer", 1}});
    ann.realtime.player().set({{"@hp", {}}});
    settle();
    EXPECT_EQ(bob.take(), "room[state: 3]; room[state: 5, timer: 1]; ann[@hp: none]; ");
    EXPECT_EQ(bob.realtime.room()->properties, ann.realtime.room()->properties);
    EXPECT_TRUE(bob.realtime.players()[0]->properties.empty());
}

TEST_F(RealtimeTest, TablesEndEqualWhoeverWritesWhen) {
    for (const char* name : {"ann", "bob", "cid"}) enter(name);
    std::mt19937 random(1);
    for (int round = 0; round < 300; ++round) {
        TestPlayer& player = *players[random() % 3];
        NetworkRoom& room = *player.realtime.room();
        switch (random() % 4) {
        case 0: room.set({{"srt", round}}); break;
        case 1: room.set({{"state", round}, {"srt", {}}}); break;
        case 2: room.setMaximum(3 + round % 20); break;
        case 3: player.realtime.dispatch(); break;
        }
        if (round % 30 > 0) continue;
        settle();
        for (auto& other : players) {
            EXPECT_EQ(other->realtime.room()->properties, room.properties) << round;
            EXPECT_EQ(other->realtime.room()->maximum(), room.maximum());
        }
    }
}

TEST_F(RealtimeTest, ARemoteCallNamesWhoMayMakeIt) {
    TestPlayer &ann = enter("ann"), &bob = enter("bob"), &cid = enter("cid");    // ann is the master
    int id = bob.create()->get<NetworkView>()->id;
    settle();
    auto heard = [&](TestPlayer& speaker, const char* method) {
        bob.puppet(id)->heard.clear();
        speaker.puppet(id)->get<NetworkView>()->call(method, To::all);
        settle();
        return bob.puppet(id)->heard;
    };
    EXPECT_EQ(heard(bob, "_Obey"), "obeyed its owner; ");
    EXPECT_EQ(heard(cid, "_Obey"), "");
    EXPECT_EQ(heard(ann, "_Obey"), "") << "the master owns only what is the room's";
    EXPECT_EQ(heard(ann, "_Follow"), "followed the master; ");
    EXPECT_EQ(heard(bob, "_Follow"), "");
}

TEST_F(RealtimeTest, ACallToAllRunsHereBeforeItReturns) {
    for (bool offline : {true, false}) {
        TestPlayer& ann = offline ? alone("ann") : enter("ann");
        Ref<Puppet> puppet = ann.create();
        Ref<NetworkView> view = puppet->get<NetworkView>();
        auto heardAfter = [&](auto&&... call) {
            puppet->heard.clear();
            view->call(call...);
            return puppet->heard;
        };
        EXPECT_EQ(heardAfter("_Say", To::all, "a", int16_t(1)), "ann a1; ");
        EXPECT_EQ(heardAfter("_Say", To::master, "b", int16_t(1)), "ann b1; ");
        EXPECT_EQ(heardAfter("_Say", ann.realtime.player(), "c", int16_t(1)), "ann c1; ");
        EXPECT_EQ(heardAfter("_Say", To::others, "d", int16_t(1)), "");
        EXPECT_EQ(heardAfter("_Say", To::all, "e", 1), "") << "an int is no int16";
        EXPECT_EQ(heardAfter("heard", To::all), "") << "only what is registered for it";
        EXPECT_EQ(heardAfter("_Answer", To::all), "answering; ann answer1; ");
        EXPECT_EQ(heardAfter("_Take", To::all, view), "took " + std::to_string(view->id) + "; ");
        settle();
        EXPECT_EQ(puppet->heard, "took " + std::to_string(view->id) + "; ") << "no echo";
    }
}

TEST_F(RealtimeTest, CallsReachTheirTargetsInTheOrderOfTheirSending) {
    TestPlayer& ann = enter("ann");
    TestPlayer& bob = enter("bob");
    TestPlayer& cid = enter("cid");
    int id = bob.create()->get<NetworkView>()->id;
    settle();
    EXPECT_EQ(id, 2001);
    for (TestPlayer* player : {&ann, &bob, &cid}) player->puppet(id)->heard.clear();
    Ref<NetworkView> copy = cid.puppet(id)->get<NetworkView>();
    EXPECT_FALSE(copy->isMine());
    EXPECT_EQ(copy->player()->nickname, "bob");

    copy->call("_Answer", To::all);    // its answer was sent from inside, so it comes second everywhere
    copy->call("_Say", To::master, "m", int16_t(1));
    copy->call("_Say", copy->player(), "p", int16_t(1));
    copy->call("_Take", To::others, copy);
    copy->call("_Take", To::others, Ref<NetworkView>());
    settle();
    EXPECT_EQ(cid.puppet(id)->heard, "answering; cid answer1; ");
    EXPECT_EQ(ann.puppet(id)->heard, "answering; cid answer1; cid m1; took 2001; took nothing; ");
    EXPECT_EQ(bob.puppet(id)->heard, "answering; cid answer1; cid p1; took 2001; took nothing; ");

    ann.realtime.isBanned = [](const std::string& userId) { return userId == "3"; };
    copy->call("_Say", To::all, "banned", int16_t(1));
    cid.create();
    settle();
    EXPECT_FALSE(ann.puppet(id)->heard.ends_with("banned1; "));
    EXPECT_EQ(ann.objects(), "2001 ");
    EXPECT_EQ(bob.objects(), "2001 3001 ");
}

TEST_F(RealtimeTest, InactiveObjectsGetCallsAndStreams) {
    TestPlayer& ann = enter("ann");
    TestPlayer& bob = enter("bob");
    Ref<Puppet> own = ann.create();
    settle();
    Ref<Puppet> copy = bob.puppet(1001);
    copy->heard.clear();
    copy->object().setActive(false);
    copy->setEnabled(false);
    own->object().setActive(false);
    own->pose = 12;
    own->get<NetworkView>()->call("_Say", To::all, "hello", int16_t(1));
    for (double end = steadyTime() + 0.6; steadyTime() < end;) settle();
    EXPECT_EQ(copy->heard, "ann hello1; ");
    EXPECT_EQ(copy->pose, 12);
}

TEST_F(RealtimeTest, AllHearCallsInOneOrderTheCallerToo) {
    TestPlayer& ann = enter("ann");
    TestPlayer& bob = enter("bob");
    ann.create();
    settle();
    for (TestPlayer* player : {&ann, &bob}) {
        player->puppet(1001)->heard.clear();
        player->puppet(1001)->get<NetworkView>()->call("_Say", To::allInOrder, "mine", int16_t(1));
        EXPECT_EQ(player->puppet(1001)->heard, "");
    }
    settle();
    EXPECT_EQ(ann.puppet(1001)->heard.size(), std::string("ann mine1; bob mine1; ").size());
    EXPECT_EQ(ann.puppet(1001)->heard, bob.puppet(1001)->heard);

    TestPlayer& eve = alone("eve");
    const Ref<Puppet> own = eve.create();
    own->heard.clear();
    own->get<NetworkView>()->call("_Say", To::allInOrder, "mine", int16_t(1));
    EXPECT_EQ(own->heard, "eve mine1; ");
}

TEST_F(RealtimeTest, ALostPlayerComesBackToHisPlaceAndObjects) {
    TestPlayer& ann = enter("ann");
    TestPlayer& bob = enter("bob");
    ann.create();
    bob.create()->get<NetworkView>()->call("_Say", To::allBuffered, "kept", int16_t(1));
    settle();
    Ref<NetworkPlayer> annAtBob = bob.realtime.players()[0];

    bob.whenDisconnected = [&] {
        EXPECT_EQ(bob.objects(), "");
        EXPECT_TRUE(bob.realtime.reconnectAndRejoin());
    };
    connections[&bob]->breakOff();
    settle();
    EXPECT_EQ(bob.take(), "failed 2; disconnected; connected; joined; ");
    EXPECT_EQ(bob.realtime.player().number(), 2);
    EXPECT_EQ(bob.objects(), "1001 2001 ");
    EXPECT_EQ(bob.puppet(2001)->heard, "created 2001 mine none; bob kept1; ");
    EXPECT_EQ(bob.realtime.players()[0], annAtBob) << "players are the same objects as before";
    EXPECT_EQ(ann.take(), "");
    EXPECT_EQ(ann.objects(), "1001 2001 ");
    EXPECT_EQ(bob.create()->get<NetworkView>()->id, 2002);

    // The master's role moves at once, his place is free after a minute.
    connections[&ann]->breakOff();
    settle();
    EXPECT_EQ(bob.take(), "master bob; ");
    EXPECT_EQ(bob.realtime.room()->count(), 2);
    pass(61);
    EXPECT_EQ(bob.take(), "-ann; ");
    EXPECT_EQ(bob.objects(), "2001 2002 ");
    ann.take();
    EXPECT_TRUE(ann.realtime.reconnectAndRejoin());
    settle();
    EXPECT_EQ(ann.take(), "connected; joinFailed; ");
    EXPECT_STREQ(ann.realtime.stateName(), "in lobby");
    ann.realtime.disconnect();
    settle();
    EXPECT_FALSE(ann.realtime.reconnectAndRejoin()) << "nothing is remembered";
}

// A new map begins with new objects. The others have none of the last map any more.
TEST_F(RealtimeTest, WhatWasLeftOnADeadLineDoesntComeBack) {
    TestPlayer& ann = enter("ann");
    TestPlayer& bob = enter("bob");
    bob.create();
    settle();
    bob.whenDisconnected = [&] { EXPECT_TRUE(bob.realtime.reconnectAndRejoin()); };
    connections[&bob]->breakOff();
    bob.realtime.destroyOwn();
    settle();
    EXPECT_EQ(bob.objects() + ann.objects(), "");
    bob.create();
    settle();
    connections[&bob]->breakOff();
    settle();
    EXPECT_EQ(bob.objects() + ann.objects(), "2002 2002 ");
}

TEST_F(RealtimeTest, ANewConnectionForgetsTheRoomThatWasToBeRejoined) {
    TestPlayer& ann = enter("ann");
    ann.whenDisconnected = [&] {
        EXPECT_TRUE(ann.realtime.reconnectAndRejoin());
        connections[&ann]->breakOff();
    };
    connections[&ann]->breakOff();
    settle();
    EXPECT_EQ(ann.take(), "failed 2; disconnected; connected; ") << "lost again, and the next try comes in half a second";
    ann.realtime.connect("1");
    settle();
    EXPECT_EQ(ann.take(), "connected; ");
    EXPECT_STREQ(ann.realtime.stateName(), "in lobby");
}

TEST_F(RealtimeTest, APlayerWhoEntersAnotherRoomElsewhereDoesntComeBack) {
    TestPlayer& computer = enter("ann");
    enter("bob");
    TestPlayer& phone = connect("ann", 1);
    phone.realtime.joinRoom("room");
    settle();
    EXPECT_EQ(phone.take(), "connected; joinFailed; ");
    computer.whenDisconnected = [&] { EXPECT_FALSE(computer.realtime.reconnectAndRejoin()); };
    phone.realtime.createRoom("another", options);
    settle();
    EXPECT_EQ(phone.take(), "created; joined; ");
    EXPECT_EQ(computer.take(), "failed 1043; disconnected; ");
    EXPECT_EQ(computer.realtime.farewell(), wire::Reason::playsElsewhere);
}

TEST_F(RealtimeTest, WhoLeavesTakesHisObjectsAlong) {
    TestPlayer& ann = enter("ann");
    TestPlayer& bob = enter("bob");
    ann.create();
    ann.create()->get<NetworkView>()->giveTo(*ann.realtime.players()[1]);
    ann.realtime.createRoomObject("puppet car", {});
    EXPECT_FALSE(bob.realtime.createRoomObject("puppet car", {})) << "the master's right";
    EXPECT_FALSE(bob.realtime.create("nothing", {}));
    settle();
    EXPECT_EQ(bob.objects(), "1 1001 1002 ");
    ann.realtime.leaveRoom();
    EXPECT_EQ(ann.objects(), "");
    settle();
    EXPECT_EQ(bob.objects(), "1 1002 ");
    EXPECT_TRUE(bob.puppet(1)->get<NetworkView>()->isMine());
    bob.realtime.destroy(bob.puppet(1)->object());
    bob.realtime.destroyOwn();
    EXPECT_EQ(bob.objects(), "");
}

// Eve's program has templates that say nothing of kings.
TEST_F(RealtimeTest, NobodyHasMoreThanItsTemplateAllows) {
    TestPlayer& eve = enter("eve");
    TestPlayer& bob = enter("bob");
    eve.realtime.templates = [](const std::string&) { return puppets("puppet"); };
    for (const char* name : {"puppet king", "puppet king", "nothing"}) eve.realtime.create(name, {});
    eve.realtime.createRoomObject("puppet king", {});
    settle();
    EXPECT_EQ(bob.objects(), "1001 ");
    EXPECT_EQ(enter("cid").objects(), "1001 ") << "late joiners judge alike";

    eve.puppet(1001)->get<NetworkView>()->giveTo(*eve.realtime.players()[1]);
    settle();
    EXPECT_EQ(bob.objects() + eve.objects(), "1 1002 1003 ") << "who is given what he may not have gets rid of it";
    eve.realtime.leaveRoom();
    settle();
    EXPECT_TRUE(bob.realtime.player().isMaster());
    EXPECT_EQ(enter("dan").objects(), "");
    EXPECT_EQ(bob.realtime.createRoomObject("puppet car", {})->get<NetworkView>()->id, 2);
}

TEST_F(RealtimeTest, ObjectsThatComeAndGoHoldUpNobodysFrame) {
    TestPlayer& eve = enter("eve");
    TestPlayer& bob = enter("bob");
    for (int i = 0; i < 20; ++i) eve.realtime.destroy(*eve.realtime.create("puppet king", {}));
    eve.realtime.create("puppet king", {});
    settle();
    EXPECT_FALSE(bob.puppet(1021));
}

TEST_F(RealtimeTest, ObjectsOfTheSceneBelongToTheRoom) {
    TestPlayer& ann = connect("ann");    // the client that the scene is seen with
    TestPlayer& bob = enter("bob");
    ann.realtime.joinRoom("room");
    settle();
    TestPlayer& cid = enter("cid");
    Ref<NetworkView> door = copy(puppets("puppet"), Vector3()).get<NetworkView>();
    door->id = 595;
    EXPECT_EQ(door->player()->nickname, "bob") << "the master";
    bob.realtime.leaveRoom();
    settle();
    EXPECT_TRUE(door->isMine());
    door->giveTo(*ann.realtime.players()[1]);
    EXPECT_EQ(door->player()->nickname, "cid");
    cid.realtime.leaveRoom();
    settle();
    EXPECT_TRUE(door->isMine());
    EXPECT_FALSE(door->object().markedForRemoval());
}

// A changed master took the number of a vehicle for an object of his own, and nobody could drive the vehicle any more.
TEST_F(RealtimeTest, TheMasterCantReplaceAnObjectOfTheScene) {
    TestPlayer& eve = enter("eve");
    TestPlayer& ann = connect("ann");    // the client that the scene is seen with
    ann.realtime.joinRoom("room");
    settle();
    Ref<NetworkView> car = copy(puppets("puppet"), Vector3()).get<NetworkView>();
    const Ref<Object> taker = eve.realtime.createRoomObject("puppet car", {});
    car->id = taker->get<NetworkView>()->id;
    settle();
    EXPECT_EQ(ann.objects(), "") << "the car is still the only one";
    eve.realtime.destroy(*taker);
    settle();
    EXPECT_FALSE(car->object().markedForRemoval());
}

// Twelve players do at random what play does, on links that are late and break, and come and go meanwhile.
TEST_F(RealtimeTest, AllHaveTheSameRoomWhateverHappened) {
    for (unsigned seed = 1; seed <= 4; ++seed) {
        std::mt19937 random(seed);
        auto oneIn = [&](unsigned chance) { return random() % chance == 0; };
        for (int i = 0; i < 12; ++i) {
            TestPlayer& player = enter("player" + std::to_string(i));
            player.whenDisconnected = [&] {
                if (!player.realtime.reconnectAndRejoin()) player.realtime.connect("1");
            };
        }
        for (int step = 0; step < 3000; ++step) {
            now += 0.01;
            TestPlayer& player = *players[random() % 12];
            Realtime& client = player.realtime;
            if (oneIn(3)) client.dispatch();
            if (oneIn(50)) relay.tick();
            if (client.state() == Realtime::State::inLobby) {
                client.joinOrCreateRoom("room", options);
                client.findFriends({"1", "2"});
            }
            if (!client.room()) continue;
            std::vector<Ref<NetworkView>> own;
            for (const Ref<NetworkView>& view : world.all<NetworkView>(true)) {
                if (!view->object().markedForRemoval() && view->player() == client.player()) own.push_back(view);
            }
            Ref<NetworkView> any = own.empty() ? nullptr : own[random() % own.size()];
            auto members = client.players();
            int number = static_cast<int>(random() % 100);
            switch (random() % 9) {
            case 0: client.room()->set({{"state", number}, {"srt", oneIn(2) ? Value() : Value(number)}}); break;
            case 1: client.player().set({{"@hp", number}}); break;
            case 2:
            case 3: player.create(); break;
            case 4: client.createRoomObject("puppet car", {}); break;
            case 5:
                if (any) client.destroy(any->object());
                break;
            case 6:
                if (any) any->giveTo(*members[random() % members.size()]);
                break;
            case 7:
                if (any) any->call("_Say", To::allBuffered, "hello", int16_t(1));
                break;
            case 8:
                if (oneIn(40))
                    client.leaveRoom();
                else if (oneIn(40))
                    connections[&player]->breakOff();
                else if (oneIn(40))
                    client.destroyOwn();
            }
        }
        settle();
        for (auto& player : players) {
            if (!player->realtime.room()) player->realtime.joinOrCreateRoom("room", options);
        }
        settle();
        auto sight = [&](const TestPlayer& player) {
            std::set<std::string> facts;
            if (!player.realtime.room()) return facts;
            facts.insert("room" + Value(player.realtime.room()->properties).toText());
            auto members = player.realtime.players();
            for (const Ref<NetworkPlayer>& member : members)
                facts.insert(member->nickname + Value(member->properties).toText() + (member->isMaster() ? " master" : ""));
            for (const Ref<NetworkView>& view : world.all<NetworkView>(true)) {
                bool here = std::find(members.begin(), members.end(), view->player()) != members.end();
                if (here && !view->object().markedForRemoval())
                    facts.insert(std::to_string(view->id) + " of " + view->player()->nickname);
            }
            return facts;
        };
        const std::set<std::string> first = sight(*players[0]);
        EXPECT_GT(first.size(), 13u);
        for (auto& player : players) {
            EXPECT_THAT(sight(*player), testing::ContainerEq(first)) << seed;
            EXPECT_EQ(player->journal.find("1043"), std::string::npos) << seed << ": an honest player was thrown out";
        }
        for (auto& player : players) player->realtime.leaveRoom();
        players.clear();
        world.removeDestroyed();
        now += 100;
        relay.tick();
        if (HasFailure()) break;
    }
}

TEST_F(RealtimeTest, OfflineModeIsARoomWithoutAConnection) {
    TestPlayer& ann = connect("ann");
    ann.take();
    ann.realtime.disconnect();
    ann.realtime.setOfflineMode(true);
    settle();
    EXPECT_EQ(ann.take(), "") << "no word about the disconnection";
    ann.realtime.player().properties.set("@name", "Ann");
    ann.realtime.createRoom("room", options);
    EXPECT_EQ(ann.take(), "created; joined; ");
    EXPECT_FALSE(ann.realtime.connected());
    EXPECT_STREQ(ann.realtime.stateName(), "in room");
    EXPECT_TRUE(ann.realtime.player().isMaster());
    EXPECT_EQ(ann.realtime.player().properties["@name"], "Ann");
    EXPECT_EQ(ann.create()->get<NetworkView>()->id, 1001);
    EXPECT_EQ(ann.create()->get<NetworkView>()->id, 1002);
    ann.realtime.leaveRoom();
    EXPECT_EQ(ann.take(), "left; ");
    EXPECT_TRUE(ann.realtime.offlineMode());
    ann.realtime.disconnect();
    settle();
    EXPECT_EQ(ann.take(), "");
    EXPECT_STREQ(ann.realtime.stateName(), "idle");
    ann.realtime.connect("1");
    settle();
    EXPECT_EQ(ann.take(), "connected; ");
}

TEST_F(RealtimeTest, OutsideOfARoomEventsStayHere) {
    TestPlayer& ann = connect("ann");
    EXPECT_FALSE(ann.realtime.create("puppet", {}));
    Object& scenery = copy(puppets("puppet"));
    scenery.get<NetworkView>()->call("_Say", To::all, "alone", int16_t(1));
    ann.realtime.destroyOwn();
    ann.realtime.removeOwnCalls();
    ann.realtime.leaveRoom();
    settle();
    EXPECT_TRUE(ann.realtime.connected()) << "the relay would hang up on events without a room";
    EXPECT_THAT(scenery.get<Puppet>()->heard, testing::HasSubstr("alone1"));
}

TEST_F(RealtimeTest, ReplacedListenersKeepThoseOfTheSameSceneLoad) {
    TestPlayer& ann = connect("ann");
    TestPlayer old("old", 8), early("early", 8), late("late", 8);
    ann.realtime.listeners.add(old);
    clock::sceneLoaded();
    ann.realtime.listeners.add(early);
    ann.realtime.listeners.replace(late);
    ann.realtime.createRoom("room", options);
    settle();
    EXPECT_EQ(old.journal + "|" + early.journal + "|" + late.journal, "|created; joined; |created; joined; ");
}
