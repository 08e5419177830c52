#include "game/hud/RewardPlayerDialog.h"

#include "engine/base/format.h"
#include "game/battle/HideController.h"
#include "game/battle/Intermission.h"
#include "game/catalogue/EndGameStats.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/hud/BestPlayerRoom.h"
#include "game/hud/hudValues.h"
#include "game/player/Looks.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/ui/SecondsTimer.h"

#include <algorithm>

namespace tess {

namespace {

constexpr int Timers = 5;                // seconds until the next round
constexpr float experienceCounts = 1;    // seconds for which the experience counts up
constexpr float gainsWait = 0.5f, gainsCount = 1.5f;

Intermission& intermission() { return *Tess::BCS->get<Intermission>(); }

int counted(int value, float part) { return static_cast<int>(static_cast<float>(value) * clamp01(part)); }

}

void RewardPlayerDialog::describe(Describe<RewardPlayerDialog>& dialog) {
    dialog.field("window", &RewardPlayerDialog::window)
        .field("Stats", &RewardPlayerDialog::Stats)
        .field("AnimStats", &RewardPlayerDialog::AnimStats)
        .field("XpProgress", &RewardPlayerDialog::XpProgress)
        .field("XpBefore", &RewardPlayerDialog::XpBefore)
        .field("XpNumber", &RewardPlayerDialog::XpNumber)
        .field("Point", &RewardPlayerDialog::Point)
        .field("Dollar", &RewardPlayerDialog::Dollar)
        .field("Prestige", &RewardPlayerDialog::Prestige)
        .field("LEVEL", &RewardPlayerDialog::LEVEL)
        .field("CharecterName", &RewardPlayerDialog::CharecterName)
        .field("winners", &RewardPlayerDialog::winners)
        .field("badgeOfWinner", &RewardPlayerDialog::badgeOfWinner)
        .field("noGlory", &RewardPlayerDialog::noGlory)
        .field("Timer", &RewardPlayerDialog::Timer)
        .field("waitLoadNewMap", &RewardPlayerDialog::waitLoadNewMap)
        .method("OnExit", &RewardPlayerDialog::OnExit);
}

// The record is kept now, since the avatar loses its "escaped" mark between two rounds.
void RewardPlayerDialog::roundEnded(int, int winner) {
    record_ = Tess::BCS->ps ? static_cast<RoundRecord>(*Tess::BCS->ps) : RoundRecord();
    WinnerTeam = winner;
}

void RewardPlayerDialog::nextRound() {
    OnShow = false;
    window->setActive(false);
}

void RewardPlayerDialog::ShowDialog() {
    OnShow = true;
    shownAt_ = gameTime();
    window->setActive(true);
    SetInfo();
    update();
}

void RewardPlayerDialog::OnExit() { Tess::BCS->ExitToMainMenu(); }

void RewardPlayerDialog::SetInfo() {
    const GameParamsScript& profile = *Tess::GPS;
    const int character = profile.shownCharacter();
    const Ref<HideController> rules = Tess::BCS->gameTypeController.as<HideController>();
    const bool movesOn = rules && rules->state() == HideController::nextMap;
    Timer->ResetTimer(Timers);
    Timer->object().parent()->setActive(!movesOn);
    waitLoadNewMap->setActive(movesOn);
    if (const Ref<PlayerScript> avatar = Tess::BCS->ps) BestPlayerRoom::show(avatar->looks->dress(), false);

    const Asset<EndGameStats> stats = intermission().EndGameStats;
    const int glory = stats ? stats->deltaGlory : 0;
    Prestige->setText((glory < 1 ? " " : "+ ") + std::to_string(glory));
    noGlory->setActive(glory == 0 && record_.caught);
    winners->setText(Localize::winnerTeamText[WinnerTeam == 0 ? 0 : 1]);
    badgeOfWinner->setText(Localize::T(record_.caught ? "You began with the winners" : "Your side won"));
    LEVEL->setText(std::to_string(profile.characterLvl[character] + 1));
    CharecterName->setText(Localize::characterName[static_cast<size_t>(character)]);

    const int likesGot = intermission().GetLikes();
    const int values[] = {record_.Infected, record_.KillZombi, static_cast<int>(record_.SecondInChest), record_.GiveDamage,
                          likesGot};
    for (size_t i = 0; i < std::min(Stats.size(), std::size(values)); ++i) {
        Stats[i]->setValue(values[i]);
        Stats[i]->object().setActive(i != likes || likesGot != 0);
    }
    showBadge(found, record_.DieInChest);
    showBadge(escaped, record_.escaped);
    showBadge(winner, Tess::BCS->ps && (WinnerTeam == record_.SourceTeam || record_.escaped));
}

void RewardPlayerDialog::showBadge(Badge badge, bool shown) {
    if (badge < std::ssize(AnimStats)) AnimStats[badge]->setActive(shown);
}

void RewardPlayerDialog::update() {
    if (!OnShow) return;
    const float gone = gameTime() - shownAt_;
    showExperience(gone);
    const Asset<EndGameStats> stats = intermission().EndGameStats;
    const float part = (gone - gainsWait) / gainsCount;
    Point->setText(inThousands(counted(stats ? static_cast<int>(stats->NewDeltaPoints) : 0, part)));
    Dollar->setText(inThousands(counted(stats ? stats->NewDeltaDollar : 0, part)));
}

// The profile already holds the experience of this round.
void RewardPlayerDialog::showExperience(float gone) {
    const GameParamsScript& profile = *Tess::GPS;
    const int character = profile.shownCharacter();
    const auto next = static_cast<size_t>(profile.characterLvl[character] + 1);
    if (next >= profile.xpFromLvl.size()) {
        XpNumber->setText(Localize::ui_max_lvl);
        return XpProgress->setValue(1);
    }
    const int needed = profile.xpFromLvl[next], now = profile.GetCurentExp(character);
    if (now >= needed) {
        XpNumber->setText(Localize::UpgradeTrue);
        return XpProgress->setValue(1);
    }
    const int gained = intermission().EndGameStats ? intermission().EndGameStats->deltaExp : 0;
    const float part = gone / experienceCounts;
    const int before = std::max(0, now - gained);
    XpNumber->setText(
        formatText("{0}/{1}[FFB52E] ( +{2} )[-]", before + counted(now - before, part), needed, counted(gained, part)));
    XpProgress->setValue(static_cast<float>(before + counted(now - before, part)) / static_cast<float>(needed));
    XpBefore->setValue(static_cast<float>(before) / static_cast<float>(needed));
}

}
