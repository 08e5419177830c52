#include "engine/app/App.h"
#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/HideController.h"
#include "game/catalogue/BotConfig.h"
#include "game/catalogue/CharacterParamsObj.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/Tess.h"
#include "game/mapobjects/AmmoDrop.h"
#include "game/mapobjects/LukeExit.h"
#include "game/mapobjects/SwingingDoor.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/WeaponWorld.h"
#include "game/world/ItemPropsScript.h"
#include "game/world/WorldHolderScript.h"
#include "samples/BotFight.h"
#include "samples/MapVisit.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>

using namespace tess;

namespace {

App::Options game() {
    App::Options options;
    options.content = std::string(TESSORA_BINARIES) + "/content";
    options.settings = (std::filesystem::temp_directory_path() / "tessora-infection").string();
    options.scene = "samples/infection";
    options.offscreen = true;
    return options;
}

// Bots among themselves. Their time passes as fast as it can be reckoned.
class InfectionRounds : public testing::Test {
protected:
    explicit InfectionRounds(int bots = 5) : app(game()) {
        setLogEcho(LogEcho::nothing);
        app.setDrawing(false);
        fight()->bots = bots;
    }
    void begin(const std::string& map = "Hospital") {
        world().first<samples::MapVisit>()->map = map;
        while (!rules()) frame();
        Tess::GPS->chancToEvent = {100, 0, 0};    // only rounds of the standard kind
    }

    void frame() { app.frame(1 / 30.f); }
    void pass(float seconds) {
        for (const float end = gameTime() + seconds; gameTime() < end;) frame();
    }
    bool reaches(int state, float seconds) {
        for (const float end = gameTime() + seconds; gameTime() < end && rules()->state() != state;) frame();
        return rules()->state() == state;
    }
    static Ref<HideController> rules() { return world().first<HideController>(); }
    static Ref<samples::BotFight> fight() { return world().first<samples::BotFight>(); }
    static std::vector<Ref<PlayerScript>> living(int team) {
        std::vector<Ref<PlayerScript>> found = fight()->fighters();
        std::erase_if(found, [&](const Ref<PlayerScript>& bot) { return bot->dead || bot->team != team; });
        return found;
    }
    // In which nobody moves.
    void beginHunt() {
        ASSERT_TRUE(reaches(HideController::playRoundTillEnd, 60));
        for (const Ref<PlayerScript>& bot : fight()->fighters()) bot->paused = true;
    }
    static void kill(const std::vector<Ref<PlayerScript>>& bots) {
        for (const Ref<PlayerScript>& bot : bots) bot->wounds->Die(0, 0, false, -1, 100);
    }

    App app;
};

class InfectionLong : public InfectionRounds {
protected:
    InfectionLong() : InfectionRounds(10) {}

    // True for a bot that may stand where it is.
    static bool fights(const PlayerScript& bot) {
        return std::ranges::any_of(living(1 - bot.team), [&](const Ref<PlayerScript>& foe) {
            return glm::distance(foe->transform().position(), bot.transform().position()) < 3;
        });
    }

    // Nobody leaves the world or stands around. Avatars that have escaped wait for the end of the round.
    void playFor(float seconds, const std::string& map) {
        constexpr float longestStand = 5;
        begin(map);
        struct Watched {
            Vector3 place{0};
            float since = 0;
        };
        std::map<PlayerScript*, Watched> watched;
        for (const float end = gameTime() + seconds; gameTime() < end;) {
            frame();
            for (const Ref<PlayerScript>& bot : fight()->fighters()) {
                const Vector3 place = bot->transform().position();
                EXPECT_GT(place.y, 0) << "it has left the world";
                Watched& last = watched[bot.get()];
                const bool isBusy = bot->dead || bot->escaped || fights(*bot);
                if (isBusy || glm::distance(place, last.place) > 0.8f) last = {place, gameTime()};
                if (gameTime() - last.since <= longestStand) continue;
                ADD_FAILURE() << bot->playerName << " stands at " << place.x << ' ' << place.y << ' ' << place.z;
                last.since = gameTime();
            }
        }
    }
};

}

TEST_F(InfectionRounds, WhoIsLeftHasWon) {
    begin();
    beginHunt();
    kill(living(1));
    ASSERT_TRUE(reaches(HideController::restart, 3));
    EXPECT_EQ(rules()->winner(), 0);

    beginHunt();
    kill(living(0));
    ASSERT_TRUE(reaches(HideController::restart, 3));
    EXPECT_EQ(rules()->winner(), 1);

    beginHunt();
    pass(170);
    EXPECT_TRUE(rules()->isRunning());
    ASSERT_TRUE(reaches(HideController::restart, 15)) << "the time is up";
    EXPECT_EQ(rules()->winner(), 1);
}

TEST_F(InfectionRounds, ASuperEventTakesTheAmmunitionAwayButNotInTheFirstRound) {
    begin();
    Tess::BCS->getGameTypeConfig().as<HideConfigObject>()->events[HideController::standard].countPeople = 100;
    for (const bool isFirst : {true, false}) {
        beginHunt();
        pass(0.1f);
        EXPECT_EQ(rules()->eventNum(), HideController::superZombie);
        EXPECT_EQ(world().all<AmmoDrop>().empty(), !isFirst);
        kill(living(1));
        ASSERT_TRUE(reaches(HideController::restart, 3));
    }
}

TEST_F(InfectionRounds, AMasterWhoSkipsRoundsChoosesNoEvent) {
    begin();
    Tess::GPS->chancToEvent = {1, 0, 100};    // one round in fifty has no hero
    ASSERT_TRUE(reaches(HideController::spawnAndMutate, 30));
    pass(9);
    NetworkRoom& room = *realtime().room();
    room.set({{"round", room.properties["round"].as<int>(0) + 5}});
    beginHunt();
    EXPECT_EQ(rules()->eventNum(), HideController::standard);
}

TEST_F(InfectionRounds, VotesEndARoundThatIsOverAndNoOther) {
    begin();
    beginHunt();
    rules()->setEnabled(false);    // its master no longer looks who is left
    rules()->SetCountFinishSession(7, 0);
    pass(2);
    EXPECT_TRUE(rules()->isRunning());
    kill(living(1));
    pass(2);
    EXPECT_TRUE(rules()->isRunning());
    rules()->SetCountFinishSession(7, 1);
    pass(0.1f);
    EXPECT_TRUE(rules()->isOver());
    EXPECT_EQ(rules()->winner(), 0) << "whatever the votes say";
}

TEST_F(InfectionRounds, AHatchOpensForTheLastOne) {
    begin();
    beginHunt();
    auto openHatch = [] {
        for (const Ref<LukeExit>& hatch : world().all<LukeExit>()) {
            if (hatch->state == LukeExit::open) return hatch;
        }
        return Ref<LukeExit>();
    };
    pass(3);
    EXPECT_FALSE(openHatch());
    std::vector<Ref<PlayerScript>> people = living(1);
    const Ref<PlayerScript> last = people.back();
    people.pop_back();
    kill(people);
    pass(2);
    ASSERT_TRUE(openHatch());
    last->paused = false;    // it notices the hatch after a while, and runs there
    ASSERT_TRUE(reaches(HideController::restart, 60));
    EXPECT_TRUE(last->escaped);
    EXPECT_EQ(rules()->winner(), 1) << "though nobody of the people is left";
    ASSERT_TRUE(reaches(HideController::delayBefore, 30));
    EXPECT_FALSE(openHatch());
    EXPECT_EQ(living(1).size(), fight()->fighters().size()) << "everybody begins anew";
}

TEST_F(InfectionRounds, ABotComesBackOnceAfterTheTimeOfItsCharacter) {
    begin();
    beginHunt();
    for (const int side : {0, 1}) {
        const Ref<PlayerScript> bot = living(side).front();
        bot->paused = false;
        auto deadFor = [&] {
            kill({bot});
            const float from = gameTime();
            while (bot->dead && gameTime() < from + 30) frame();
            return gameTime() - from;
        };
        EXPECT_NEAR(deadFor(), bot->characterParams()->revivalTime, 1);
        EXPECT_TRUE(bot->isZombie());
        EXPECT_GT(deadFor(), 29) << "it has come back before";
    }
}

TEST_F(InfectionRounds, AnEventMakesNoBotStronger) {
    begin();
    beginHunt();
    const float share = Tess::GPS->botConfig->slice / 100;
    for (const int team : {0, 1}) {
        ASSERT_FALSE(living(team).empty());
        const Ref<PlayerScript> bot = living(team).front();
        const CharacterParamsObj& character = *bot->characterParams();
        const float usual = (team == 0 ? character.MaxHPZombie : character.MaxHPPeople).front();
        EXPECT_NEAR(static_cast<float>(bot->maxHealth), share * usual, 1);
    }
}

TEST_F(InfectionRounds, AGunOnTheMapHasTheRoundsThatItsFinderHasBought) {
    begin();
    beginHunt();
    const std::vector<Ref<PlayerScript>> people = living(1);
    int gun = 1;
    while (std::ranges::any_of(people, [&](const Ref<PlayerScript>& avatar) { return avatar->hasWeapon(gun); })) ++gun;
    constexpr int bought = 3, ofTheMaster = 6, left = 2;
    Tess::IS->weaponParams[static_cast<size_t>(gun)]->initialAmount = bought;
    auto roundsFound = [&](const std::vector<int32_t>& data, PlayerScript& finder) {
        const Vector3 highAbove = finder.transform().position() + 20.f * up;    // where no bot takes it by itself
        const Ref<Object> found = realtime().create("WeaponDrop", highAbove, noRotation, data);
        pass(1.5f);
        found->get<WeaponWorld>()->Pickup(finder);
        pass(0.5f);
        return finder.clips[gun] + finder.bullets[gun];
    };
    EXPECT_EQ(roundsFound(WeaponWorld::laidOut(gun, ofTheMaster), *people.front()), bought);
    EXPECT_EQ(roundsFound({gun, -2, left}, *people.back()), left) << "somebody has dropped it";
}

TEST_F(InfectionRounds, ADoorMovesAgainAndAgainForItsUsers) {
    begin();
    beginHunt();
    const Vector3 user = living(1).front()->transform().position();
    const Ref<SwingingDoor> door =
        std::ranges::min(world().all<SwingingDoor>(), {}, [&](const Ref<SwingingDoor>& candidate) {
            return glm::distance(candidate->transform().position(), user);
        });
    for (int use = 1; use <= 30; ++use) {
        const bool opens = use % 2 == 1;
        Tess::WHS->hub->ChangeItemState(door->get<ItemPropsScript>()->id, opens);
        pass(3);
        ASSERT_EQ(door->isOpen(), opens) << "at use " << use;
    }
}

TEST_F(InfectionLong, TenPlayForTenMinutesInTheHospital) { playFor(600, "Hospital"); }
TEST_F(InfectionLong, TenPlayForTenMinutesInTheDepot) { playFor(600, "Depot"); }
