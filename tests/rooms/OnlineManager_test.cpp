#include "game/net/OnlineManager.h"

#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/battle/BattleControllerScript.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"
#include "game/progress/MissionBox.h"
#include "game/progress/TaskDesc.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/SystemMessages.h"
#include "tests/net/LocalConnection.h"
#include "tests/net/TestPlayer.h"
#include "tests/net/WithRealtime.h"
#include "tests/scene/SceneTest.h"

#include <gmock/gmock.h>

using namespace tess;

namespace {

class GuestPlatform : public IPlatform {
    COMPONENT(GuestPlatform, IPlatform)

public:
    void Init(const Ref<Object>&, Name) override {}
    platformType platform() const override { return platformType::mobile; }
};
void GuestPlatform::describe(Describe<GuestPlatform>&) {}

// The matchmaker of a menu, with a relay and other players who make and join rooms.
class OnlineManagerTest : public WithRealtime, public SceneTest {
protected:
    OnlineManagerTest() {
        setLogEcho(LogEcho::nothing);
        dice().seed(1);    // rooms of the others never get the same name
        Object& services = object("Services");
        services.add<ObjectsHolderScript>().setEnabled(false);    // its frames need the whole program
        services.add<ServerScript>();
        services.add<GuestPlatform>().playerUID = "mob@1";
        copy(content_->load<Template>("data/Inventory"));
        copy(content_->load<Template>("data/Profile"));
        Tess::GPS->playerId = 1;
        Tess::GPS->playerName = "Ann";
        Tess::GPS->glory = 100;
        BuiltInMap map;
        for (GameType type : {GameType::tutorial, GameType::shooter, GameType::hide, GameType::hide, GameType::clanwar}) {
            map.gameTypesFlags = 1 << static_cast<int>(type);
            map.sceneName = std::to_string(static_cast<int>(type));
            Tess::OH->mapTable.maps.push_back(map);
        }
        Tess::OH->mapTable.number();
        connectTo(realtime);

        Object& menu = object("Menu");
        popup = object("popup", &menu);
        popup->setActive(false);
        manager = menu.add<OnlineManager>();
        manager->popup = popup;
        frame();
        realtime.listeners.remove(*Tess::OH);    // no room leads to a level here
    }
    ~OnlineManagerTest() override {
        realtime.disconnect();
        setLogEcho(LogEcho::problems);
    }

    void connectTo(Realtime& client) {
        client.connector = [this, key = &client](const RelayAddress&) {
            auto connection = std::make_unique<LocalConnection>(relay);
            connections[key] = connection.get();
            return connection;
        };
    }
    TestPlayer& other(const std::string& name) {
        auto& player = *players.emplace_back(std::make_unique<TestPlayer>(name, static_cast<int>(players.size()) + 2));
        connectTo(player.realtime);
        player.realtime.connect(std::string(onlineVersion) + "m");
        pass(0.2);
        return player;
    }
    // A room of somebody else, with another one in it.
    TestPlayer& host(const std::string& name, Table properties, int maximum = 10, const std::string& password = "") {
        TestPlayer& player = other("host");
        RoomOptions options;
        options.maximum = maximum;
        options.properties = std::move(properties);
        options.lobbyKeys = {"m", "pw"};
        options.password = password;
        player.realtime.createRoom(name, options);
        pass(1.5);    // until it is listed
        return player;
    }

    void pass(double seconds) {
        for (double end = now + seconds; now < end; now += 0.1) {
            for (auto& [client, connection] : connections) {
                if (client->connected()) connection->send({});    // still there
                client->dispatch();
            }
            relay.tick();
            frame(0.1);
        }
    }
    // The room that the player is in after a while.
    std::string room() {
        for (int i = 0; i < 100 && !realtime.room(); ++i) pass(0.1);
        return realtime.room() ? realtime.room()->name() : "";
    }
    RoomsInfo made() {
        std::string name = room();
        const NetworkRoom& room = *realtime.room();
        return readRoom({name, room.count(), room.maximum(), room.properties});
    }

    Asset<Bundle> content_ = Bundle::open(TESSORA_BINARIES "/content/base.bundle");
    double now = 0;
    Relay relay{[](const std::string& id, auto&, auto&) { return std::optional<int64_t>(std::stoll(id)); },
                [this] { return now; }};
    std::map<Realtime*, LocalConnection*> connections;
    std::vector<std::unique_ptr<TestPlayer>> players;
    Ref<OnlineManager> manager;
    Ref<Object> popup;
};

}

TEST_F(OnlineManagerTest, ConnectsToARegion) {
    manager->Connect();
    EXPECT_TRUE(popup->isSwitchedOn());
    pass(3);
    EXPECT_FALSE(popup->isSwitchedOn());
    EXPECT_EQ(realtime.version(), std::string(onlineVersion) + "m");
    EXPECT_EQ(realtime.player().userId, "1");

    manager->ChooseRegion("eu");
    pass(0.2);
    EXPECT_EQ(OnlineManager::PreferredRegion(), "eu");
    EXPECT_FALSE(realtime.connected()) << "the play tab connects again";
}

TEST_F(OnlineManagerTest, EntersRoomsWithThePresentProfile) {
    manager->Connect();
    pass(3);
    Tess::GPS->clan.emplace();
    Tess::GPS->clan->id = 7;
    Tess::GPS->clan->shortName = "abc";
    realtime.player().set({{"@frags", 3}});    // in the last battle
    manager->QuickPlay();
    made();
    EXPECT_FALSE(realtime.player().properties.contains("@frags"));
    EXPECT_EQ(realtime.player().properties["@name"], "[ABC]Ann");
    EXPECT_EQ(realtime.player().properties["clan"], 7);
    EXPECT_EQ(realtime.player().properties["l"].kind(), Value::Kind::int16);
}

TEST_F(OnlineManagerTest, QuickPlayFindsARoomMakesOneOrPlaysWithBots) {
    host(roomName(GameType::hide, 0, 0), {{"m", MapId(2)}, {"pw", "*"}}, 10, "secret");
    host(roomName(GameType::hide, 0, 0), {{"m", MapId(2)}}, 1);
    manager->QuickPlay();
    RoomsInfo own = made();
    EXPECT_EQ(own.type(), GameType::hide) << "the others are locked and full";
    EXPECT_TRUE(own.roomMapNumber == 2 || own.roomMapNumber == 3);
    EXPECT_TRUE(Tess::OH->tempMap->CreatedGame);

    realtime.leaveRoom();
    std::string open = host(roomName(GameType::hide, 0, 0), {{"m", MapId(2)}}).realtime.room()->name();
    manager->QuickPlay();
    EXPECT_EQ(room(), open);

    realtime.leaveRoom();
    Tess::GPS->glory = Tess::GPS->minimumGloryForOnline - 1;
    manager->QuickPlay();
    EXPECT_EQ(made().type(), GameType::hide);
    EXPECT_TRUE(realtime.offlineMode());
    realtime.leaveRoom();
    manager->QuickPlayType(static_cast<int>(GameType::bomb), OnlineManager::any, false);
    pass(2);
    EXPECT_FALSE(realtime.room()) << "no map knows the type";
    EXPECT_FALSE(popup->isSwitchedOn());
}

TEST_F(OnlineManagerTest, ASearchOutlivesAShortLossOfTheConnection) {
    host(roomName(GameType::hide, 0, 0), {{"m", MapId(2)}});
    manager->QuickPlay();
    pass(0.1);
    for (int cut = 0; cut < 2; ++cut) {
        connections[&realtime]->breakOff();
        pass(0.2);
    }
    EXPECT_TRUE(popup->isSwitchedOn());
    EXPECT_EQ(made().players, 2);

    realtime.leaveRoom();
    realtime.disconnect();
    realtime.connector = [this](const RelayAddress&) {
        auto connection = std::make_unique<LocalConnection>(relay);
        connection->breakOff();
        return connection;
    };
    manager->QuickPlay();
    pass(50);
    EXPECT_TRUE(popup->isSwitchedOn());
    pass(20);
    EXPECT_FALSE(popup->isSwitchedOn()) << "there is no connection for long";
}

TEST_F(OnlineManagerTest, AnOpenPageConnectsAgainButLeavesASearchAlone) {
    manager->Connect();
    pass(2);
    auto lose = [this] {
        connections[&realtime]->breakOff();
        realtime.dispatch();
        ASSERT_EQ(realtime.state(), Realtime::State::disconnected);
        manager->stayConnected();
    };
    lose();
    EXPECT_FALSE(popup->isSwitchedOn());
    pass(1);
    EXPECT_TRUE(realtime.connected());

    manager->QuickPlay();
    lose();
    EXPECT_EQ(realtime.state(), Realtime::State::disconnected);
    EXPECT_NE(room(), "");
}

TEST_F(OnlineManagerTest, ARoomThatHasJustClosedIsNotAskedAgainAndAgain) {
    TestPlayer& bob = host(roomName(GameType::hide, 0, 0), {{"m", MapId(2)}});
    manager->Connect();
    pass(2);
    TestPlayer journal("", 0);
    realtime.listeners.add(journal);
    bob.realtime.room()->setOpen(false);
    bob.realtime.flush();
    manager->QuickPlay();
    EXPECT_NE(room(), bob.realtime.room()->name());
    EXPECT_EQ(journal.take(), "joinFailed; created; joined; ");
}

TEST_F(OnlineManagerTest, PrivateRoomsAndSquadsWaitForTheirMap) {
    manager->createPrivate("Ann", static_cast<int>(GameType::hide), 3, "secret", true);
    RoomsInfo own = made();
    EXPECT_EQ(own.roomType, 3);
    EXPECT_EQ(own.roomMapNumber, noMapYet);
    EXPECT_EQ(own.maxPlayers, 12);
    EXPECT_EQ(own.roomPassword, "*") << "nobody can read it";
    EXPECT_EQ(realtime.room()->properties["spectator"], "mob@1");

    realtime.leaveRoom();
    manager->createSquad("Ann");
    EXPECT_EQ(made().type(), GameType::teams);
    EXPECT_EQ(made().roomType, static_cast<int>(SubGameType::squad));
    EXPECT_EQ(realtime.room()->properties["squad"], true);

    realtime.leaveRoom();
    manager->createPrivate("Ann", static_cast<int>(GameType::teams), 1, "secret", false);
    EXPECT_EQ(made().roomType, 1) << "the map with the number of squads";
    EXPECT_TRUE(realtime.room()->properties["squad"].empty());
    EXPECT_TRUE(realtime.room()->properties["spectator"].empty());
}

TEST_F(OnlineManagerTest, AWrongPasswordEndsTheRequestAndThePlayerHearsOfIt) {
    Object& line = object("SM");
    SystemMessages& messages = line.add<SystemMessages>();
    messages.panel = line.add<Panel>();
    messages.label = object("text", &line).add<Label>();
    messages.showInMenu();
    std::string name = host(roomName(GameType::hide, 3, 0, "Bob"), {{"pw", "*"}}, 10, "secret").realtime.room()->name();
    manager->Connect();
    pass(3);
    manager->joinRoom(name, "Secret");
    EXPECT_TRUE(popup->isSwitchedOn());
    pass(2);
    EXPECT_FALSE(realtime.room());
    EXPECT_FALSE(popup->isSwitchedOn());
    EXPECT_EQ(messages.label->text(), "Wrong password");
    manager->joinRoom(name, "secret");
    EXPECT_EQ(room(), name);
}

TEST_F(OnlineManagerTest, RoomsThatCantBePlayedHereAreLeft) {
    realtime.listeners.add(*Tess::OH);
    std::string log;
    setLogReceiver([&](const std::string& message, const std::string&, LogKind) { log += message + "\n"; });
    Tess::OH->mapTable.maps[1].gameTypesFlags = 0;
    struct {
        std::string name;
        MapId map;
    } foreign[] = {{"300bob", 0},  {"+00bob", 0},   {"200bob", 1},
                   {"200tom", 99}, {"200eve", -11}, {"200joe", std::numeric_limits<MapId>::min()},
                   {"200kim", -14}};
    MissionDesc unbuilt;
    unbuilt.id = 14;
    unbuilt.mapId = "Ruins";
    MissionBox::missions = {unbuilt};
    for (const auto& [name, map] : foreign) {
        const std::string room = host(name, {{"m", map}}).realtime.room()->name();
        manager->Connect();
        pass(3);
        log.clear();
        EXPECT_TRUE(manager->rooms.empty()) << "nobody is offered what he can't play";
        Tess::OH->tempMap = make<TempMap>();
        realtime.joinRoom(room);    // as the relay leads him there, or as the master changes the map
        pass(1);
        EXPECT_THAT(log, testing::HasSubstr("nobody here knows map " + std::to_string(map) + " of the room " + name));
        EXPECT_FALSE(realtime.room());
        EXPECT_TRUE(realtime.queueRunning);
    }
    setLogReceiver({});
}

TEST_F(OnlineManagerTest, NoRoomKeepsPlayFromFindingAnother) {
    realtime.listeners.add(*Tess::OH);
    Tess::SS->bundles.onFailure = [](const std::string&, const std::string&) {};    // there are no maps to load
    RoomOptions options;
    options.lobbyKeys = {"m", "pw"};
    options.properties = {{"m", MapId(99)}};
    std::set<std::string> bad;
    for (const char* purpose : {"10 on -1", "10 on -1 after 1"}) {
        options.purpose = purpose;
        TestPlayer& eve = other("eve");
        eve.realtime.createRoom(roomName(GameType::hide, 0, 0), options);
        pass(1.5);
        bad.insert(eve.realtime.room()->name());
    }
    manager->QuickPlay();
    pass(5);
    ASSERT_TRUE(realtime.room());
    EXPECT_FALSE(bad.contains(realtime.room()->name()));
    realtime.queueRunning = true;
}

TEST_F(OnlineManagerTest, PlayEntersOnlyTheBattleAndMapThatItAskedFor) {
    realtime.listeners.add(*Tess::OH);
    Tess::SS->bundles.onFailure = [](const std::string&, const std::string&) {};    // there are no maps to load
    Tess::OH->mapTable.maps[4].gameTypesFlags |= 1 << static_cast<int>(GameType::shooter);
    const struct {
        GameType type;
        Table properties;
    } wrong[] = {{GameType::shooter, {}},    // waits in the lobby for ever
                 {GameType::shooter, {{"m", MapId(4)}}},
                 {GameType::hide, {{"m", MapId(2)}}},
                 {GameType::shooter, {{"m", MapId(1)}, {"pw", "*"}}}};
    for (const auto& [type, properties] : wrong) {
        std::vector<Realtime*> strangers;
        std::set<std::string> bad;
        for (const char* purpose : {"2 on 1", "2 on 1 after 1", "2 on 1 after 2", "2 on 1 after 3"}) {
            RoomOptions options;
            options.lobbyKeys = {"m", "pw"};
            options.properties = properties;
            options.purpose = purpose;
            strangers.push_back(&other("eve").realtime);
            strangers.back()->createRoom(roomName(type, 0, 0), options);
            pass(1.5);
            bad.insert(strangers.back()->room()->name());
        }
        for (int again = 0; again < 3; ++again) {
            manager->QuickPlayType(static_cast<int>(GameType::shooter), 1, false);
            pass(5);
            ASSERT_TRUE(realtime.room());
            EXPECT_FALSE(bad.contains(realtime.room()->name()));
            EXPECT_EQ(made().type(), GameType::shooter);
            EXPECT_EQ(made().roomMapNumber, 1);
            realtime.queueRunning = true;
            realtime.leaveRoom();
            pass(5);
        }
        for (Realtime* stranger : strangers) stranger->leaveRoom();
        pass(1);
    }
}

TEST_F(OnlineManagerTest, TheMasterTakesHisRoomToAnotherMap) {
    Tess::BCS = object("GameController").add<BattleControllerScript>();
    Tess::SS->bundles.onFailure = [](const std::string&, const std::string&) {};    // there are no maps to load
    Tess::OH->mapTable.maps[4].gameTypesFlags |= 1 << static_cast<int>(GameType::shooter);
    for (bool offline : {true, false}) {
        if (offline) {
            realtime.setOfflineMode(true);
        } else {
            manager->Connect();
            pass(3);
        }
        realtime.listeners.add(*Tess::OH);
        Tess::OH->tempMap = make<TempMap>();
        Tess::OH->tempMap->mapName = "2";
        RoomOptions options;
        options.properties = {{"m", MapId(1)}, {"srt", 5}, {"state", 3}, {"round", 7}};
        realtime.createRoom("200ann", options);
        pass(1);
        realtime.queueRunning = true;    // the battle has begun

        Tess::OH->AutoNextMap(99, {"srt"}, {}, {});
        EXPECT_EQ(realtime.room()->properties["srt"], 5) << "there is no such map";
        Tess::OH->AutoNextMap(4, {"srt", "timer"}, {"state", "timer"}, {0, 0});
        pass(1);
        const Table& properties = realtime.room()->properties;
        EXPECT_EQ(properties["m"], MapId(4));
        EXPECT_FALSE(properties.contains("srt"));
        EXPECT_FALSE(properties.contains("timer"));
        EXPECT_EQ(properties["state"], 0);
        EXPECT_EQ(properties["round"], 7);
        EXPECT_EQ(Tess::OH->tempMap->Id, 4);
        EXPECT_EQ(Tess::OH->tempMap->mapName, "9") << (offline ? "alone" : "with others");
        realtime.leaveRoom();
        realtime.queueRunning = true;
    }
}

TEST_F(OnlineManagerTest, MissionsClanWarsAndTasksFindTheirRooms) {
    MissionDesc mission;
    mission.id = 14;
    mission.mapId = "Ruins";
    mission.type = MissionType::killNMonstersInMSeconds;
    mission.config = {15, 180};
    MissionBox::missions = {mission};
    BuiltInMap ruins;
    ruins.sceneName = "Ruins";
    ruins.gameTypesFlags = 1 << static_cast<int>(GameType::mission);
    Tess::OH->mapTable.maps.push_back(ruins);
    manager->PlayMission(mission);
    RoomsInfo own = made();
    EXPECT_EQ(own.roomMapNumber, -14);
    EXPECT_EQ(own.roomType, static_cast<int>(mission.type));
    EXPECT_EQ(realtime.room()->properties["mcfg"].as<List<int>>(), mission.config);
    EXPECT_EQ(Tess::OH->tempMap->mapName, "Ruins");

    realtime.leaveRoom();
    std::string others = host(roomName(GameType::mission, 6, 0), {{"m", MapId(-14)}}).realtime.room()->name();
    manager->PlayMission(mission);
    EXPECT_EQ(room(), others);

    realtime.leaveRoom();
    mission.offline = true;
    manager->PlayMission(mission);
    EXPECT_EQ(made().roomMapNumber, -14);
    EXPECT_TRUE(realtime.offlineMode());

    realtime.leaveRoom();
    RoomsInfo anyMap;
    anyMap.roomMapNumber = OnlineManager::any;
    host(roomName(GameType::clanwar, 0, 0), {{"m", MapId(4)}, {"pw", "0508"}});    // clan 5 against 8
    manager->PlayClanWar(anyMap, 9, 7);
    EXPECT_EQ(made().roomPassword, "0907");
    realtime.leaveRoom();
    std::string challenge =
        host(roomName(GameType::clanwar, 0, 0), {{"m", MapId(4)}, {"pw", "0500"}}).realtime.room()->name();
    manager->PlayClanWar(anyMap, 9, 7);
    EXPECT_EQ(room(), challenge);

    realtime.leaveRoom();
    TaskDesc task;
    task.Type = TaskType::killNPlayers;
    manager->PlayTask(task);
    EXPECT_EQ(made().type(), GameType::shooter);
}

TEST_F(OnlineManagerTest, ShowsWhereFriendsPlay) {
    auto friendly = make<FriendRecord>();
    friendly->relation = FriendRecord::isFriend;
    friendly->id = 2;
    Tess::OH->friends = {friendly};
    host(roomName(GameType::hide, 0, 0), {{"m", MapId(2)}});
    host(roomName(GameType::hide, 0, 0), {{"m", MapId(2)}});
    manager->Connect();
    pass(7);
    ASSERT_EQ(manager->rooms.size(), 2u);
    EXPECT_NE(manager->rooms[0].gameWithFriends, manager->rooms[1].gameWithFriends);
    EXPECT_EQ(manager->rooms[manager->rooms[0].gameWithFriends ? 0 : 1].friendsIds, (List<int>{2}));
}
