#include "game/battle/Reconnection.h"

#include "engine/base/Log.h"
#include "game/net/tellWhy.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "tests/net/LocalConnection.h"
#include "tests/net/TestPlayer.h"
#include "tests/net/WithRealtime.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

class JournalBattle : public Battle {
    COMPONENT(JournalBattle, Battle)

public:
    std::string journal;
    void EndGame(EndGameType, bool) override {
        journal += "ends; ";
        gameProcess = GameProcess::end;
    }
};
void JournalBattle::describe(Describe<JournalBattle>&) {}

class LossCounter : public BattleListener {
    COMPONENT(LossCounter, BattleListener)

public:
    int losses = 0;
    void connectionLost() override { ++losses; }
};
void LossCounter::describe(Describe<LossCounter>&) {}

// A battle in a room whose relay a test can take away.
class ReconnectionTest : public WithRealtime, public SceneTest {
protected:
    ReconnectionTest() {
        setLogEcho(LogEcho::nothing);
        realtime.player().nickname = "ann";
        realtime.credentials = {{"id", "1"}, {"token", "good"}};
        realtime.connector = [this](const RelayAddress&) {
            auto made = std::make_unique<LocalConnection>(relay);
            connection = made.get();
            return made;
        };
        realtime.connect("1");
        pass();
        realtime.createRoom("room", {});
        pass();
        battle = object("Battle").add<JournalBattle>();
        battle->gameProcess = Battle::GameProcess::game;
        way = battle->object().add<Reconnection>();
        way->whenBack = [this] { battle->journal += "goes on; "; };
    }
    ~ReconnectionTest() override {
        realtime.disconnect();
        setLogEcho(LogEcho::problems);
    }

    void pass() {
        for (int i = 0; i < 6; ++i) {
            realtime.dispatch();
            relay.tick();
            frame();
        }
    }

    Relay relay{[](const std::string& id, auto&, auto&) { return std::optional<int64_t>(std::stoll(id)); },
                [] { return 0.; }};
    LocalConnection* connection = nullptr;
    Ref<JournalBattle> battle;
    Ref<Reconnection> way;
};

}

TEST_F(ReconnectionTest, TheBattleGoesOnOnceTheClientIsBackInItsRoom) {
    for (int again = 0; again < 5; ++again) {    // each return allows new tries
        connection->breakOff();
        realtime.dispatch();
        EXPECT_TRUE(battle->isReconnecting);
        EXPECT_TRUE(way->isAway());
        pass();
        EXPECT_FALSE(battle->isReconnecting);
        EXPECT_FALSE(way->isAway());
        EXPECT_EQ(std::exchange(battle->journal, ""), "goes on; ");
    }
}

TEST_F(ReconnectionTest, TheLossIsToldOnceHoweverOftenTheClientTries) {
    const LossCounter& screen = object("Screen").add<LossCounter>();
    connection->breakOff();
    realtime.dispatch();
    realtime.disconnect();    // the first try has found nobody
    realtime.dispatch();
    EXPECT_TRUE(battle->isReconnecting);
    EXPECT_EQ(screen.losses, 1);
    pass();
    connection->breakOff();
    realtime.dispatch();
    EXPECT_EQ(screen.losses, 2);
}

TEST_F(ReconnectionTest, ARoomThatIsGoneEndsTheBattleWithTheReason) {
    connection->breakOff();
    realtime.dispatch();
    realtime.listeners.tell(&RealtimeListener::joinFailed, wire::Reason::noSuchRoom);
    EXPECT_FALSE(battle->isReconnecting);
    EXPECT_EQ(battle->journal, "ends; ");
    EXPECT_EQ(way->whyLost(), tellWhy(wire::Reason::noSuchRoom));
}

TEST_F(ReconnectionTest, TheTimeIsNotOverWhileTheClientLacksNews) {
    battle->gameEndTime = static_cast<int>(realTime()) - 1;
    way->waitForNews();
    EXPECT_FALSE(battle->isTimeOver()) << "without a hub the client can't know the end";
}
