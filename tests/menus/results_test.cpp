/*
 * Checks the screens that follow a round: the countdown to the next one, the question for an
 * opinion, the reward and level bars, and the ratio of frags to deaths. Each test builds a screen
 * on an object of its own, sets by hand the members it needs and then triggers the screen's
 * methods. The screens are not handed the GameParamsScript that the fixture adds to the scene, yet
 * they must follow what the tests write into it.
 */
#include "engine/ui/Sprite.h"
#include "game/catalogue/EndGameStats.h"
#include "game/menus/EndRoundMenu.h"
#include "game/menus/MainMenu.h"
#include "game/menus/ShowGameStatsDialog.h"
#include "game/menus/StatsDialog.h"
#include "game/server/GameParamsScript.h"
#include "game/ui/SecondsTimer.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

class ResultsTest : public SceneTest {
protected:
    template<class T>
    T& screen() {
        // The object is off while the component is added, so references such as fillAmount can be
        // set before it is switched on.
        Object& made = object("screen");
        made.setActive(false);
        return made.add<T>();
    }
    EndRoundMenu& roundMenu() {
        EndRoundMenu& menu = screen<EndRoundMenu>();
        menu.timer = menu.object().addChild("timer").add<SecondsTimer>();
        return menu;
    }
    static Asset<EndGameStats> stats(EndGameType how, int glory, int experience) {
        auto stats = make<EndGameStats>();
        stats->endGameType = how;
        stats->deltaGlory = glory;
        stats->deltaExp = experience;
        return stats;
    }

    GameParamsScript& profile = object("profile").add<GameParamsScript>();
};

}

TEST_F(ResultsTest, TheNextRoundIsCountedDownWhereThereIsOne) {
    EndRoundMenu& menu = roundMenu();
    // One menu goes through all four endings, so the timer has to come on again after it was off.
    for (auto [how, counts] : {std::pair(EndGameType::exit, false),
                               {EndGameType::netError, false},
                               {EndGameType::win, true},
                               {EndGameType::endsesion, true}}) {
        menu.EndRound(stats(how, 0, 0), 60, "Round over");
        EXPECT_EQ(menu.timer->object().isSwitchedOn(), counts) << static_cast<int>(how);
        EXPECT_EQ(menu.timer->timersecond, profile.SecondsToStartNewRound);
    }
}

TEST_F(ResultsTest, OnlyAGoodRoundAsksForAnOpinion) {
    EndRoundMenu& menu = roundMenu();
    // Either limit is enough alone: 9 and 34 stay below both, 10 glory reaches one, 35 experience
    // the other.
    for (auto [glory, experience, asks] : {std::tuple(9, 34, false), {10, 0, true}, {0, 35, true}}) {
        // The flag is static and outlives the menu, so it is reset before each case and once more
        // after the last.
        MainMenu::showRate = false;
        menu.EndRound(stats(EndGameType::win, glory, experience), 60, "");
        menu.onContionue();
        EXPECT_EQ(MainMenu::showRate, asks) << glory << " " << experience;
        EXPECT_FALSE(menu.object().isActive());
    }
    MainMenu::showRate = false;
}

TEST_F(ResultsTest, BarsShowTheWayToTheNextRewardAndLevel) {
    ShowGameStatsDialog& dialog = screen<ShowGameStatsDialog>();
    for (int i = 0; i < 2; ++i) {
        dialog.fillAmount.push_back(dialog.object().addChild("bar").add<Sprite>());
        dialog.numbers.push_back(dialog.object().addChild("numbers").add<Label>());
    }
    profile.playerCharacter = 0;
    profile.xpFromLvl = {0, 10, 50, 100, 300, 500, 700, 900, 1000, 2000};
    profile.characterLvl[0] = 3;
    // Levels up to 3 take 160 together; the 150 beyond that, of the 300 in xpFromLvl[4], fill half
    // the bar.
    profile.characterXp[0] = 0 + 10 + 50 + 100 + 150;    // half of what the fourth level takes
    profile.glory = profile.nextGloryOpen = 50;
    dialog.object().setActive(true);
    EXPECT_EQ(dialog.fillAmount[0]->fill(), 1);
    EXPECT_EQ(dialog.fillAmount[1]->fill(), 0.5f);
    EXPECT_EQ(dialog.numbers[1]->text(), "150 / 300");

    // 9 is the last index of xpFromLvl, so there is no next entry, and the bar keeps its 0.5. The
    // glory bar moves to 10 / 50 = 0.2.
    profile.characterLvl[0] = 9;
    profile.glory = 10;
    dialog.FillSlider();
    EXPECT_EQ(dialog.fillAmount[0]->fill(), 0.2f);
    EXPECT_EQ(dialog.fillAmount[1]->fill(), 0.5f) << "the last level has no bar to fill";
}

TEST_F(ResultsTest, WhoNeverDiedHasNoRatio) {
    StatsDialog& dialog = screen<StatsDialog>();
    dialog.prc = dialog.object().addChild("ratio").add<Label>();
    for (auto [frags, deaths, ratio] : {std::tuple(7, 0, "0.00"), {7, 2, "3.50"}}) {
        profile.playerFrags = frags;
        profile.playerDead = deaths;
        dialog.OnShow();
        EXPECT_EQ(dialog.prc->text(), ratio);
    }
}
