#include "game/battle/MasterWatch.h"

#include "engine/base/Log.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "tests/net/LocalConnection.h"
#include "tests/net/TestPlayer.h"
#include "tests/net/WithRealtime.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

class SlowRules : public GameTypeControllerBase {
    COMPONENT(SlowRules, GameTypeControllerBase)

public:
    bool isHeldUp = false, isGivenUp = false;
    void giveUp(const std::string&) { isGivenUp = true; }
    bool waitsForMaster() const override { return isHeldUp; }
};
void SlowRules::describe(Describe<SlowRules>& rules) { rules.method("giveUp", &SlowRules::giveUp); }

// This client plays in a room of three. Another member is the master, and the third one waits for him already.
class MasterWatchTest : public WithRealtime, public SceneTest {
protected:
    MasterWatchTest() {
        setLogEcho(LogEcho::nothing);
        realtime.credentials = {{"id", "3"}, {"token", "good"}};
        for (Realtime* member : {&ann.realtime, &cid.realtime, &realtime}) {
            member->connector = [this](const RelayAddress&) { return std::make_unique<LocalConnection>(relay); };
            member->connect("1");
            pass();
            member->joinOrCreateRoom("room", {.properties = {{"m", 1}}, .lobbyKeys = {}});
            pass();
        }
        cid.realtime.room()->waitForMaster(true);
        ann.take();
        Object& object = this->object("Battle");
        Tess::BCS = object.add<Battle>();
        rules = object.add<SlowRules>();
        Tess::BCS->gameTypeController = rules;
        watch = object.add<MasterWatch>();
    }
    ~MasterWatchTest() override {
        realtime.disconnect();
        setLogEcho(LogEcho::problems);
    }

    void pass() {
        for (int i = 0; i < 6; ++i) {
            for (Realtime* member : {&ann.realtime, &cid.realtime, &realtime}) member->dispatch();
            relay.tick();
            frame();
        }
    }

    Relay relay{[](const std::string& id, auto&, auto&) { return std::optional<int64_t>(std::stoll(id)); },
                [] { return 0.; }};
    TestPlayer ann{"ann", 1}, cid{"cid", 2};
    Ref<SlowRules> rules;
    Ref<MasterWatch> watch;
};

}

TEST_F(MasterWatchTest, AMasterWhoHoldsUpTheBattleLosesHisRole) {
    pass();
    EXPECT_EQ(ann.take(), "") << "the battle goes on";
    rules->isHeldUp = true;
    pass();
    EXPECT_EQ(ann.take(), "") << "his line may have stalled";
    watch->patience = 0;
    pass();
    EXPECT_EQ(ann.take(), "master cid; ");
}

TEST_F(MasterWatchTest, AMasterWhoIgnoresHitsOnMonstersLosesHisRole) {
    watch->object().send("MonsterOutlivesHits");
    pass();
    EXPECT_EQ(ann.take(), "") << "his line may have stalled";
    watch->patience = 0;
    pass();
    EXPECT_EQ(ann.take(), "master cid; ");
}

TEST_F(MasterWatchTest, AMasterWhoShutsNewcomersOutLosesHisRoleAndTheNextOneLetsThemIn) {
    watch->patience = 0;
    ann.realtime.room()->setVisible(false);
    pass();
    EXPECT_EQ(ann.take(), "master cid; ");
    cid.realtime.leaveRoom();
    ann.realtime.leaveRoom();
    pass();
    EXPECT_TRUE(realtime.room()->isVisible());
}

TEST_F(MasterWatchTest, OneOfTwoMembersLetsNewcomersInHimself) {
    watch->patience = 0;
    cid.realtime.leaveRoom();
    ann.realtime.room()->setVisible(false);
    pass();
    EXPECT_TRUE(ann.realtime.room()->isVisible());
}

TEST_F(MasterWatchTest, OneOfTwoMembersLeavesABattleThatNeverBegins) {
    cid.realtime.leaveRoom();
    rules->isHeldUp = true;
    pass();
    EXPECT_FALSE(rules->isGivenUp) << "the master's line may have stalled";
    watch->patience = 0;
    pass();
    EXPECT_TRUE(rules->isGivenUp);
}
