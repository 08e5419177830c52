#include "game/battle/roundReport.h"

#include "game/client/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/progress/OfferBox.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "tests/net/WithRealtime.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

// The own avatar in a battle of ten.
class Results : public WithRealtime, public SceneTest {
protected:
    Results() {
        object("Root").add<ObjectsHolderScript>().setEnabled(false);
        Tess::OH->tempMap = make<TempMap>();
        object("Profile").add<GameParamsScript>().setEnabled(false);
        Tess::GPS->characterXp[0] = 10;
        Tess::GPS->xpFromLvl = {0, 100};
        Object& goods = object("Goods");
        goods.add<InventoryScript>().setEnabled(false);
        Tess::IS->bonusParams = {
            {.name = "kills", .experience = 10, .bonusVariable = BonusVariableType::kills, .needForGetBonus = 3},
            {.name = "spree", .experience = 20, .bonusVariable = BonusVariableType::kills, .needForGetBonus = 5}};
        Tess::BCS = battle = object("Battle").add<Battle>();
        own = object("own").add<PlayerScript>();
        own->setEnabled(false);
        own->team = 0;
        battle->ps = own;
        battle->playersInfo.resize(10);
    }
    ~Results() override { OfferBox::special.clear(); }

    Asset<EndGameStats> result(EndGameType how) {
        return roundReport::earnings(*battle, how, {5, 10, 15, 5, 0.05f, 0.02f, 20, 0.5f, 1});
    }

    Ref<Battle> battle;
    Ref<PlayerScript> own;
};

}

TEST_F(Results, GloryFollowsTheSideAndNeverFallsBelowNothing) {
    struct Case {
        EndGameType how;
        int team;
        bool alphaZombie, caught, teamWinner;
        int glory, change, taken;
    };
    using enum EndGameType;
    const Case cases[] = {
        {win, 1, false, true, false, 0, 9, 9},      {win, 0, false, false, false, 0, 9, 9},
        {win, 0, false, true, false, 0, 0, 0},      {win, 0, true, true, false, 0, 9, 9},
        {win, -1, false, false, false, 0, 0, 0},    {lose, 1, false, true, false, 150, 0, 0},
        {lose, 1, false, true, false, 400, -4, -4}, {lose, 0, false, true, true, 400, 0, 0},
        {lose, 1, false, false, false, 400, 0, 0},  {exit, 1, true, true, false, 400, 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        own->team = c.team;
        own->alphaZombie = c.alphaZombie;
        own->caught = c.caught;
        own->TeamWinner = c.teamWinner;
        Tess::GPS->glory = c.glory;
        const Asset<EndGameStats> stats = result(c.how);
        EXPECT_EQ(stats->deltaGlory, c.change);
        EXPECT_EQ(stats->glory, c.taken);
    }
}

TEST_F(Results, DeedsBringExperienceAndMoney) {
    own->team = 1;
    own->KillZombi = 2;
    own->GiveDamage = 500;
    own->infection = 3;
    own->deadTimes = 2;
    auto numbers = [](const EndGameStats& stats) {
        return std::vector<int>{static_cast<int>(stats.NewDeltaPoints),
                                stats.NewDeltaDollar,
                                stats.deltaExp,
                                stats.deltaInfection,
                                stats.deadTimes,
                                stats.deltaGlory};
    };
    EXPECT_EQ(numbers(*result(EndGameType::win)), (std::vector{40, 20, 40, 3, 2, 9}));
    EXPECT_EQ(numbers(*result(EndGameType::lose)), (std::vector{20, 10, 20, 3, 2, 0}));
    OfferBox::special["drop"] = 2;
    EXPECT_EQ(numbers(*result(EndGameType::win)), (std::vector{40, 20, 80, 3, 2, 18}));
    Tess::OH->tempMap->privateRoom = true;
    EXPECT_EQ(numbers(*result(EndGameType::win)), (std::vector{40, 20, 0, 0, 0, 0}));
    EXPECT_TRUE(roundReport::bonusLines(*battle, EndGameType::win).empty());
}

TEST_F(Results, EachThresholdIsALineOfTheRound) {
    battle->bonusCounters.set(BonusVariableType::kills, 2);
    battle->bonusCounters.set(BonusVariableType::kills, 5);
    battle->bonusCounters.reset();
    battle->bonusCounters.set(BonusVariableType::kills, 4);
    own->frags = 3;
    own->infection = 1;
    EXPECT_EQ(result(EndGameType::win)->bonuses, (List<int>{2, 1}));
    List<int> experience;
    for (const BonusLine& line : roundReport::bonusLines(*battle, EndGameType::win)) experience.push_back(line.experience);
    EXPECT_EQ(experience, (List<int>{200, 25, 20, 20}));
}

TEST_F(Results, AKillCountsAsWhatItWas) {
    Tess::IS->weaponParams = {make<WeaponParamsObj>(), make<WeaponParamsObj>()};
    Tess::IS->weaponParams[0]->weaponGroup = WeaponGroup::melee;
    Tess::IS->weaponParams[1]->weaponGroup = WeaponGroup::assault;
    BonusCounters& counters = battle->bonusCounters;
    counters.addKill(0, false);
    counters.addKill(1, true);
    counters.addKill(WeaponType::Grenade, false);
    using enum BonusVariableType;
    EXPECT_EQ((std::array{counters[kills], counters[headshots], counters[grenades], counters[nearFights]}),
              (std::array{3, 1, 1, 1}));
    EXPECT_EQ(counters.earned, (List<int>{1, 0}));
}

TEST_F(Results, WhoWasCaughtWinsWithHisFirstSideOnly) {
    struct Case {
        int winner, source, team;
        bool dead, escaped, caught;
        EndGameType how;
        bool teamWinner;
    };
    using enum EndGameType;
    const Case cases[] = {
        {1, 1, 1, false, false, false, win, true}, {1, 1, 1, true, false, false, lose, false},
        {1, 1, 1, true, true, false, win, true},   {1, 1, 0, false, false, true, lose, false},
        {0, 1, 0, false, false, true, lose, true}, {0, 1, 0, false, false, false, win, false},
        {0, 0, 0, true, false, false, win, true},  {1, 0, 0, false, false, false, lose, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(&c - cases);
        own->SourceTeam = c.source;
        own->team = c.team;
        own->dead = c.dead;
        own->escaped = c.escaped;
        own->caught = c.caught;
        own->TeamWinner = false;
        EXPECT_EQ(roundReport::resultOf(*own, c.winner, false), c.how);
        EXPECT_EQ(own->TeamWinner, c.teamWinner);
    }
}
