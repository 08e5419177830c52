#include "game/net/NetworkObjectScript.h"

#include "engine/base/Log.h"
#include "game/battle/DominatingController.h"
#include "game/battle/DominatingPointScript.h"
#include "game/battle/HideController.h"
#include "game/battle/Intermission.h"
#include "game/battle/TeamShooterController.h"
#include "game/core/Tess.h"
#include "game/referee/PublishedState.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/vehicles/Rider.h"
#include "game/vehicles/TransportScript.h"
#include "game/world/ItemPropsScript.h"
#include "game/world/WorldHolderScript.h"
#include "tests/battle/StillBattle.h"
#include "tests/net/LocalConnection.h"
#include "tests/net/TestPlayer.h"

using namespace tess;

namespace {

// Writes down what the hub tells it.
class TestMode : public GameTypeControllerBase {
    COMPONENT(TestMode, GameTypeControllerBase)

public:
    std::string heard;
    void UpdateState(const Table& room) override { heard += "state " + room["wave"].toText() + "; "; }
    void BombPlanted() { heard += "bomb; "; }
    void FlagCaptured(int player, int team, int loser) {
        heard += "flag " + std::to_string(player) + std::to_string(team) + std::to_string(loser) + "; ";
    }
    void EndRoundAndRestart() { heard += "restart; "; }
    void ExitGame() { heard += "no player may ask for this; "; }
};
void TestMode::describe(Describe<TestMode>& mode) {
    mode.method("BombPlanted", &TestMode::BombPlanted)
        .method("FlagCaptured", &TestMode::FlagCaptured)
        .method("EndRoundAndRestart", &TestMode::EndRoundAndRestart)
        .method("ExitGame", &TestMode::ExitGame);
}

// Counts the answers that come to somebody else's hub.
class Answers : public Component {
    COMPONENT(Answers, Component)

public:
    int count = 0;
    void _SendGameParams(float, const CallInfo&) { ++count; }
};
void Answers::describe(Describe<Answers>& answers) {
    answers.remote("_SendGameParams", &Answers::_SendGameParams, From::master);
}

template<class T>
Asset<Template> networked(const std::string& name) {
    auto root = std::make_unique<Object>(name);
    root->add<NetworkView>().mostOfMember = 9;
    root->add<T>();
    return make<Template>(std::move(root));
}

// A battle without frames of its own, and the own hub in it.
class NetworkObjectTest : public StillBattle {
protected:
    NetworkObjectTest() {
        setLogEcho(LogEcho::nothing);
        mode = battle->object().add<TestMode>();
        battle->gameTypeController = mode;
    }
    ~NetworkObjectTest() override { setLogEcho(LogEcho::problems); }

    NetworkObjectScript& makeHub() {
        Object& thing = object("hub");
        thing.add<NetworkView>();
        return thing.add<NetworkObjectScript>();
    }
    std::string heard() { return std::exchange(mode->heard, ""); }

    // Both in one room, whose master is the first of them.
    void meet(Realtime& first, Realtime& second) {
        realtime.templates = networked<NetworkObjectScript>;
        realtime.credentials = {{"id", "1"}};
        for (Realtime* client : {&first, &second}) enter(*client);
        battle->gameProcess = BattleControllerScript::GameProcess::game;
        battle->gameEndTime = static_cast<int>(realTime()) + 100;
    }
    void enter(Realtime& client) {
        if (&client != &realtime) client.templates = networked<Answers>;
        client.connector = [&](const RelayAddress&) { return std::make_unique<LocalConnection>(relay); };
        client.connect("1");
        settle();
        client.joinOrCreateRoom("room", {});
        settle();
    }
    void part() {
        for (TestPlayer* other : {&bob, &cid}) other->realtime.leaveRoom();
        realtime.leaveRoom();
        realtime.disconnect();
    }
    void settle() {
        for (int i = 0; i < 4; ++i) realtime.dispatch(), bob.realtime.dispatch(), cid.realtime.dispatch();
    }

    Relay relay{[](const std::string& id, auto&, auto&) { return std::optional<int64_t>(std::stoll(id)); }, steadyTime};
    TestPlayer bob{"bob", 2}, cid{"cid", 3};
    Ref<TestMode> mode;
};

}

TEST_F(NetworkObjectTest, WithoutARoomTheReceiversRunHere) {
    NetworkObjectScript& hub = makeHub();
    hub.ChangeTeamScore(2, 1);
    hub.ChangeTeamScore(9, -1);
    EXPECT_EQ(battle->teamScore, (List<int>{0, 2, 0, 0}));
    EXPECT_THROW(hub.ChangeTeamScore(1, 4), std::exception);

    hub.SendNetMessage("BombPlanted");
    EXPECT_THROW(hub.SendNetMessage("ExitGame"), std::exception);
    hub.FlagCaptured(7, 1, 0);
    hub.FlagCaptured(7, 1, 5);
    hub.RoundRestart(4);
    EXPECT_EQ(heard(), "bomb; flag 710; restart; ");

    hub.SetNewSecondaryMaster(-1);
    EXPECT_FALSE(battle->secondaryMaster) << "this one needs a room";
    EXPECT_THROW(hub.SendMissionParams(-1), std::exception);
}

TEST_F(NetworkObjectTest, AMonsterComesAgainSomeTimeAfterItsDeath) {
    NetworkObjectScript& hub = makeHub();
    object("Place").add<MonsterRespawnScript>();
    WorldHolderScript& map = object("Map").add<WorldHolderScript>();
    frame();
    frame(20);
    float& lastDeath = map.monsterLastDieTime[0];
    hub.MonsterDead(0);
    EXPECT_EQ(lastDeath, gameTime());
    hub.RequestToRespawnMonster(0);
    EXPECT_GT(lastDeath, gameTime() + 1000) << "too early: it waits for the next death";

    hub.MonsterDead(0);
    for (int i = 0; i < 100; ++i) frame(0.2);
    hub.RequestToRespawnMonster(0);
    EXPECT_GT(lastDeath, gameTime() + 1000);

    for (int place : {-1, 1, 1 << 30}) {    // nothing to be found there
        hub.MonsterDead(place);
        hub.RequestToRespawnMonster(place);
        hub.TransportDead(place);
        hub.RequestToRespawnTransport(place);
    }
}

TEST_F(NetworkObjectTest, AnOfflineRoomIsARoom) {
    realtime.templates = networked<NetworkObjectScript>;
    realtime.setOfflineMode(true);
    realtime.joinOrCreateRoom("room", {});
    auto hub = realtime.create("NetworkObject", zero)->get<NetworkObjectScript>();
    hub->LoadMap();
    frame();
    EXPECT_TRUE(hub->worldChangesLoaded);
    EXPECT_EQ(battle->NO, hub);
    hub->RoundRestart(4);
    hub->ChangeMissionState({{"wave", 3}});
    EXPECT_EQ(heard(), "restart; state 3; ");
    hub->GetMissionState();
    EXPECT_EQ(heard(), "state 3; ");
    realtime.leaveRoom();
}

// Answers cost the master messages, and the relay hangs up on one who sends too many.
TEST_F(NetworkObjectTest, NobodyCanMakeTheMasterSendWithoutEnd) {
    meet(realtime, bob.realtime);
    Ref<Object> own = bob.realtime.create("NetworkObject", zero);
    settle();
    auto ask = [&](int times) {
        own->get<Answers>()->count = 0;
        for (int i = 0; i < times; ++i) own->get<NetworkView>()->call("_SendMeGameParams", To::master);
        settle();
        return own->get<Answers>()->count;
    };
    EXPECT_EQ(ask(1), 1);
    EXPECT_LT(ask(4000), 1200);
    EXPECT_TRUE(realtime.connected());
    part();
}

TEST_F(NetworkObjectTest, AMasterAnswersWhenAskedAndWithPossibleNumbers) {
    meet(bob.realtime, realtime);
    auto hub = realtime.create("NetworkObject", zero)->get<NetworkObjectScript>();
    battle->NO = hub;
    bob.realtime.create("NetworkObject", zero);
    settle();
    const Ref<NetworkView> answers = bob.realtime.view(hub->get<NetworkView>()->id);
    auto told = [&](int score, float secondsLeft) {
        battle->teamScore = {1, 1, 0, 0};
        answers->call("_SendGameParams_Teams", To::others, score, 7, 0, 0, secondsLeft);
        settle();
        return battle->teamScore[1] == 7;
    };
    EXPECT_FALSE(told(5, 100)) << "nobody has asked";
    hub->SendMeGameParams();
    EXPECT_TRUE(told(5, 100));
    EXPECT_FALSE(told(2'000'000'000, 100));
    EXPECT_FALSE(told(-1, 100));
    EXPECT_FALSE(told(5, 80000));
    part();
}

TEST_F(NetworkObjectTest, TheMasterOfADuelAddsOnlyPointsThatMayBeMissing) {
    meet(bob.realtime, realtime);
    auto hub = realtime.create("NetworkObject", zero)->get<NetworkObjectScript>();
    battle->NO = hub;
    battle->gameType = GameType::teams;
    battle->gameTypeController = battle->object().add<TeamShooterController>();
    bob.realtime.create("NetworkObject", zero);
    settle();
    PlayerScript& own = avatar("ann", 1);
    battle->ps = own;
    const Ref<NetworkView> answers = bob.realtime.view(hub->get<NetworkView>()->id);
    auto afterAnswer = [&](int red, int blue) {
        hub->SendMeGameParams();
        answers->call("_SendGameParams_Teams", To::others, red, blue, 0, 0, 100.f);
        settle();
        return std::pair(battle->teamScore[0], battle->teamScore[1]);
    };
    afterAnswer(0, 1);    // the first answer tells all
    struct {
        const char* what;
        bool isDead;
        float lastPoint;    // seconds ago
        int red, blue;      // as the master tells them; it is 0:1 here
        bool counts;
    } const cases[] = {
        {"five kills that nobody has seen", true, 0, 5, 1, false},
        {"a kill, but the own avatar stands", false, 0, 1, 1, false},
        {"the own side's last kill is taken away", false, 0, 0, 0, false},
        {"the own side's last kill comes late", false, 0, 0, 2, true},
        {"the own avatar has just fallen", true, 0, 1, 1, true},
        {"nobody has fallen for long", true, 60, 1, 1, false},
    };
    for (const auto& [what, isDead, lastPoint, red, blue, counts] : cases) {
        battle->teamScore = {0, 1, 0, 0};
        battle->scoredAt = realTime() - lastPoint;
        own.dead = isDead;
        EXPECT_EQ(afterAnswer(red, blue), counts ? std::pair(red, blue) : std::pair(0, 1)) << what;
    }
    part();
}

TEST_F(NetworkObjectTest, TheClockOfTheLastRoundDoesNotSetTheNewOne) {
    meet(bob.realtime, realtime);
    enter(cid.realtime);
    battle->gameMode = GameMode::teams;
    auto secondsLeft = [&](bool beginsAnew) {
        auto hub = realtime.create("NetworkObject", zero)->get<NetworkObjectScript>();
        battle->NO = hub;
        settle();
        const int id = hub->get<NetworkView>()->id;
        for (int score : {0, 1}) {    // the second answer differs, so the hub asks all members
            hub->SendMeGameParams();
            bob.realtime.view(id)->call("_SendGameParams_Teams", To::others, score, 0, 0, 0, 300.f);
            settle();
        }
        if (beginsAnew) battle->restartClock();
        constexpr int clockNumber = -5;
        for (TestPlayer* member : {&bob, &cid})
            member->realtime.view(id)->call("_TellRecords", To::others, std::vector<int>{clockNumber, 200, 0, 0}, true);
        settle();
        return battle->gameEndTime - static_cast<int>(realTime());
    };
    EXPECT_NEAR(secondsLeft(false), 200, 2);
    EXPECT_NEAR(secondsLeft(true), 600, 2);
    part();
}

TEST_F(NetworkObjectTest, StatesThatCannotFollowAreRefusedAndReplacedByTheNextMaster) {
    meet(bob.realtime, realtime);
    PublishedState state("s", "t");
    auto reads = [&](int next, int seconds) {
        bob.realtime.room()->set({{"s", next}, {"t", static_cast<int>(bob.realtime.time()) + seconds}});
        bob.realtime.flush();
        settle();
        return state.read(realtime.room()->properties,
                          [&](int wanted, float) { return PublishedState::Rule{20, wanted == state.state() + 1}; });
    };
    EXPECT_TRUE(reads(1, 1000));
    EXPECT_LT(state.secondsLeft(), 25) << "no state lasts longer than the rules say";
    EXPECT_FALSE(reads(3, 10));
    EXPECT_TRUE(state.isRefused());
    EXPECT_TRUE(reads(2, 10));
    EXPECT_FALSE(reads(7, 10));
    bob.realtime.leaveRoom();
    settle();
    state.confirm({});
    EXPECT_EQ(realtime.room()->properties["s"].as<int>(0) & 7, 2);
    part();
}

TEST_F(NetworkObjectTest, AMasterGivesPointsOnlyToThoseWhoStandThere) {
    Object& item = object("point");
    item.add<ItemPropsScript>().id = 7;
    item.setTag("DominatingPoint");
    auto& point = item.add<DominatingPointScript>();
    auto& rules = battle->object().add<DominatingController>();
    rules.Initialize();
    battle->gameTypeController = rules;
    meet(bob.realtime, realtime);
    battle->NO = realtime.create("NetworkObject", zero)->get<NetworkObjectScript>();
    const int hub = bob.realtime.create("NetworkObject", zero)->get<NetworkView>()->id;
    settle();
    const Ref<NetworkView> master = bob.realtime.view(hub);
    realtime.templates = networked<PlayerScript>;
    auto enter = [&](int team, Vector3 place) {
        PlayerScript& avatar = *realtime.create("Player", place)->get<PlayerScript>();
        avatar.setEnabled(false);
        avatar.team = team;
        return avatar.view()->id;
    };
    const int red = enter(0, {0, 0, 3}), blue = enter(1, {0, 0, 40});
    auto ownerAfter = [&](int told) {
        master->call("_ChangeDominatingPointState", To::all, 7, told);
        settle();
        return point.teamCaptured();
    };
    EXPECT_EQ(ownerAfter(0), -1) << "nobody has asked for it";
    point.AskForPoint(0, red, 0);
    point.AskForPoint(1, blue, 0);
    EXPECT_EQ(ownerAfter(1), -1) << "blue is too far away";
    EXPECT_EQ(ownerAfter(0), 0);
    EXPECT_EQ(ownerAfter(-1), 0) << "red wants to keep it";

    for (int i = 0; i < 20; ++i) {
        master->call("_ChangeTeamScore", To::all, 1, 0);
        master->call("_ChangeTeamScore", To::all, 1, 1);
    }
    settle();
    EXPECT_EQ(battle->teamScore, List<int>({4, 0, 0, 0})) << "one for the point in each 5 seconds, and some for a stall";
    part();
}

TEST_F(NetworkObjectTest, AMasterShutsDoorsOnlyWhereHeStandsAndNotAtOnce) {
    WorldHolderScript& map = object("Map").add<WorldHolderScript>();
    ItemPropsScript& door = object("door").add<ItemPropsScript>();
    door.id = 7;
    map.gameItems.push_back(door);
    meet(bob.realtime, realtime);
    battle->NO = realtime.create("NetworkObject", zero)->get<NetworkObjectScript>();
    const int hub = bob.realtime.create("NetworkObject", zero)->get<NetworkView>()->id;
    settle();
    const Ref<NetworkView> master = bob.realtime.view(hub);
    auto shuts = [&] {
        map.changes.clear();
        master->call("_ChangeItemState", To::all, 7, 0);
        settle();
        return !map.changes.empty();
    };
    EXPECT_FALSE(shuts());
    Object& monster = object("monster");    // he moves the monsters, and they push doors
    monster.add<PlayerScript>().setEnabled(false);
    monster.setTag("Monster");
    EXPECT_TRUE(shuts());
    for (int i = 0; i < 9; ++i) EXPECT_TRUE(shuts()) << "a player may play with a door";
    for (int i = 0; i < 9; ++i) shuts();
    EXPECT_FALSE(shuts()) << "others want to go through";
    door.state = 1;
    master->call("_ResetItems", To::all);
    settle();
    EXPECT_TRUE(map.changes.empty()) << "a round is running";
    part();
}

TEST_F(NetworkObjectTest, AHuntGoesOnWhileBothSidesLive) {
    object("Profile").add<GameParamsScript>();
    battle->object().add<Intermission>();
    auto& hunt = battle->object().add<HideController>();
    hunt.Initialize();
    battle->gameTypeController = hunt;
    meet(bob.realtime, realtime);
    avatar("zombie", 0);
    PlayerScript& human = avatar("human", 1);
    auto stateAfter = [&](int told) {
        bob.realtime.room()->set({{"state", told}, {"timer", static_cast<int>(bob.realtime.time()) + 100}});
        bob.realtime.flush();
        settle();
        hunt.UpdateState(realtime.room()->properties);
        return hunt.state();
    };
    stateAfter(HideController::playRoundTillEnd);
    hunt.BeginGame();
    for (int next : {HideController::end, HideController::restart, HideController::nextMap, HideController::delayBefore})
        EXPECT_EQ(stateAfter(next), HideController::playRoundTillEnd) << next;
    EXPECT_FALSE(hunt.takeScore(0));
    human.dead = true;
    EXPECT_EQ(stateAfter(HideController::end), HideController::end);
    part();
}

TEST_F(NetworkObjectTest, NobodySitsInAVehicleFromAfar) {
    meet(bob.realtime, realtime);
    realtime.templates = [](const std::string& name) {
        if (name == "Car") return networked<TransportScript>(name);
        Asset<Template> avatar = networked<PlayerScript>(name);
        avatar->root().add<Rider>();
        return avatar;
    };
    bob.realtime.create("Car", zero);
    const int driver = bob.realtime.create("Player", {0, 0, 40})->get<NetworkView>()->id;
    settle();
    TransportScript& car = *world.first<TransportScript>();
    PlayerScript& avatar = *PlayerScript::FromId(driver);
    avatar.setEnabled(false);
    auto sitsWhenTold = [&] {
        bob.realtime.view(car.get<NetworkView>()->id)->call("_GetInTransport", To::others, driver, 0);
        settle();
        return car.driverOf(0) == avatar;
    };
    EXPECT_FALSE(sitsWhenTold());
    avatar.transform().setPosition({0, 0, 3});
    EXPECT_TRUE(sitsWhenTold());
    part();
}

// The master's answer to a client that has just come can be older than a rider's own call.
TEST_F(NetworkObjectTest, WhoeverGetsOutWhileAClientAsksForTheSeatsIsOut) {
    meet(bob.realtime, realtime);
    realtime.templates = [](const std::string& name) {
        if (name == "Car") return networked<TransportScript>(name);
        Asset<Template> avatar = networked<PlayerScript>(name);
        avatar->root().add<Rider>();
        avatar->root().get<PlayerScript>()->setEnabled(false);
        return avatar;
    };
    const int driver = bob.realtime.create("Player", {0, 0, 3})->get<NetworkView>()->id;
    settle();
    PlayerScript::FromId(driver)->onlineId = driver;
    for (const bool getsOut : {false, true}) {
        const Ref<NetworkView> hisCar = bob.realtime.create("Car", zero)->get<NetworkView>();
        settle();
        frame();    // in which the new car asks
        const TransportScript& car = *realtime.view(hisCar->id)->get<TransportScript>();
        if (getsOut) hisCar->call("_ExitDrive", To::others, driver);
        hisCar->call("_HereAreMyParams", To::others, -1, 0, 100.f, std::vector<int>{driver});
        settle();
        EXPECT_EQ(static_cast<bool>(car.driverOf(0)), !getsOut);
        hisCar->call("_ExitDrive", To::others, driver);
        settle();
    }
    part();
}

TEST_F(NetworkObjectTest, NoVehicleIsWreckedByAWordAlone) {
    meet(bob.realtime, realtime);
    realtime.templates = [](const std::string& name) {
        return name == "Car" ? networked<TransportScript>(name) : networked<PlayerScript>(name);
    };
    const Ref<NetworkView> hisCar = bob.realtime.create("Car", zero)->get<NetworkView>();
    const int avatar = bob.realtime.create("Player", {0, 0, 40})->get<NetworkView>()->id;
    settle();
    TransportScript& car = *realtime.view(hisCar->id)->get<TransportScript>();
    const int whole = car.health;
    hisCar->call("_ApplyDamage", To::others, int16_t(200), -avatar, 0, int16_t(-1));
    settle();
    EXPECT_EQ(car.health, whole) << "an avatar is no device";
    hisCar->call("_Die", To::others, 0, 0);
    settle();
    EXPECT_FALSE(car.isDead);
    part();
}

TEST_F(NetworkObjectTest, ANewMasterWhoDoesNotKnowWhereTheCarBelongsMakesNoSecondOne) {
    meet(bob.realtime, realtime);
    const auto ofRoom = [](const Asset<Template>& kind) {
        kind->root().get<NetworkView>()->mostOfRoom = 2;
        return kind;
    };
    realtime.templates = [=](const std::string& name) { return ofRoom(networked<TransportScript>(name)); };
    bob.realtime.templates = [=](const std::string& name) { return ofRoom(networked<Answers>(name)); };
    bob.realtime.createRoomObject("Car", {0, 0, 40});    // he has driven it there
    settle();
    frame();    // in which this client asks him
    bob.realtime.leaveRoom();
    settle();
    ASSERT_TRUE(realtime.player().isMaster());
    realtime.createRoomObject("Car", zero)->send("SetRespawnNum", 3);
    settle();
    frame();
    const std::vector<Ref<TransportScript>> cars = world.all<TransportScript>();
    ASSERT_EQ(cars.size(), 1u);
    EXPECT_EQ(cars[0]->transform().position().z, 40);
    EXPECT_EQ(cars[0]->transportId, 3);
    part();
}
