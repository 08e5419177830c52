/*
 * Checks how the battle's list of bots treats bots that another member runs: what they are called,
 * whose news about them counts and who they leave with. The fixture makes one bot owned by ann,
 * while bob is a member who doesn't own it.
 */
#include "game/battle/Bots.h"

#include "engine/base/Log.h"
#include "game/catalogue/BotConfig.h"
#include "game/core/Tess.h"
#include "game/player/BotPlayer.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "tests/net/WithRealtime.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

// The bases are built in this order and destroyed in reverse, so the realtime part is there before
// the scene and outlasts it.
class BotsTest : public WithRealtime, public SceneTest {
protected:
    BotsTest() {
        setLogEcho(LogEcho::nothing);
        object("Profile").add<GameParamsScript>().setEnabled(false);
        Tess::GPS->botConfig = make<BotConfig>();
        Tess::GPS->botConfig->botNames = {"Rex", "Max"};
        Object& battle = object("Battle");
        battle.add<Battle>();
        bots = battle.add<Bots>();
        bot = std::make_unique<BotPlayer>(object("Avatar").add<NetworkView>());
        bot->realOwner = ann;
    }
    ~BotsTest() override { setLogEcho(LogEcho::problems); }

    Ref<Bots> bots;
    NetworkPlayer ann{"ann"}, bob{"bob"};
    std::unique_ptr<BotPlayer> bot;
};

}

TEST_F(BotsTest, ABotOfAnotherMemberBearsTheNameOfABot) {
    // Max is one of the bot names and stays; bob isn't, so a name from the list replaces it.
    const std::pair<const char*, const char*> names[] = {{"Max", "Max"}, {"bob", "Rex"}};
    for (const auto& [given, shown] : names) {
        bot->properties.set("@name", given);
        // In the second round the bot is already known, but its name is still corrected.
        bots->add(*bot, false);
        EXPECT_EQ(bot->properties["@name"], shown);
    }
}

TEST_F(BotsTest, OnlyTheMemberWhoRunsABotTellsAboutIt) {
    EXPECT_TRUE(bots->add(*bot, false));
    EXPECT_FALSE(bots->add(*bot, false)) << "the battle knows it already";
    // News is a table of changed properties under each bot's nickname.
    const Table news{{bot->nickname, Table{{"@team", 0}}}};
    // News from bob is ignored and leaves the bot's properties untouched, since ann owns it.
    EXPECT_TRUE(bots->read(news, bob).empty());
    EXPECT_FALSE(bot->properties.contains("@team"));
    EXPECT_EQ(bots->read(news, ann).size(), 1);
    EXPECT_EQ(bot->properties["@team"], 0);
}

TEST_F(BotsTest, BotsLeaveWithTheMemberWhoHasBroughtThem) {
    bots->add(*bot, false);
    EXPECT_TRUE(bots->broughtBy(bob).empty());
    ASSERT_EQ(bots->broughtBy(ann).size(), 1);
    EXPECT_TRUE(bots->remove(bots->broughtBy(ann).front()));
    EXPECT_TRUE(bots->all().empty());
}
