#include "game/hud/HUDStatus.h"

#include "game/battle/TeamControllerBase.h"
#include "game/core/GameUtils.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

constexpr float starWidth = 40;

}

void HUDStatus::describe(Describe<HUDStatus>& status) { status.field("values", &HUDStatus::values); }
void HUDMission::describe(Describe<HUDMission>&) {}
void HUDTeamScore::describe(Describe<HUDTeamScore>& score) { score.field("bg", &HUDTeamScore::bg); }

// Teams

void HUDTeams::describe(Describe<HUDTeams>& panel) {
    panel.field("teams", &HUDTeams::teams)
        .field("gametype", &HUDTeams::gametype)
        .field("grid", &HUDTeams::grid)
        .field("bg", &HUDTeams::bg);
}

void HUDTeams::avatarEntered() {
    const bool isTeamGame = Tess::BCS && Tess::BCS->gameTypeController.as<TeamControllerBase>();
    const bool hasTeams =
        isTeamGame && (gametype == GameType::none ? !rules().traits().hasZombies : Tess::BCS->gameType == gametype);
    object().setActive(hasTeams);
    if (!hasTeams) return;
    teamChanged(Tess::BCS && Tess::BCS->ps ? Tess::BCS->ps->team : -1);
    if (!grid) return;
    grid->layoutNow();
    bg->setWidth(std::round(grid->cell().x * static_cast<float>(teams.size())));
}

void HUDTeams::teamChanged(int team) {
    for (size_t i = 0; i < teams.size(); ++i) {
        teams[i]->object().setActive(true);
        teams[i]->bg->setAlpha(static_cast<int>(i) == team ? 1 : 0);
    }
}

void HUDTeams::update() {
    if (!Tess::BCS) return;
    for (size_t i = 0; i < std::min(teams.size(), Tess::BCS->teamScore.size()); ++i)
        teams[i]->setValue(Tess::BCS->teamScore[i]);
}

// Stars

void HudStars::describe(Describe<HudStars>& panel) {
    panel.field("template", &HudStars::starTemplate)
        .field("bg", &HudStars::bg)
        .field("grid", &HudStars::grid)
        .field("here", &HudStars::here);
}

void HudStars::pointsHeld(const std::vector<int>& owners, int own) {
    object().setActive(true);
    if (stars.size() != owners.size()) ShowStars(static_cast<int>(owners.size()));
    for (size_t i = 0; i < owners.size(); ++i) ToggleStar(static_cast<int>(i), owners[i]);
    if (!here) return;
    here->setAlpha(own >= 0 ? 1 : 0);
    here->setMargins(static_cast<float>(own) * starWidth, {}, 0, 0);
}

void HudStars::ShowStars(int count) {
    if (!grid || !starTemplate) return;
    UITools::removeAllChildren(grid->object(), true);
    stars.clear();
    for (int i = 0; i < count; ++i) stars.push_back(copy(starTemplate, grid->object()).getBelow<tess::Sprite>(true));
    bg->setWidth(static_cast<float>(count) * starWidth);
    grid->layoutNow();
}

void HudStars::ToggleStar(int index, int team) {
    if (index >= 0 && index < static_cast<int>(stars.size())) stars[index]->setSprite("star_" + std::to_string(team + 1));
}

// Orders

void HUDOrder::describe(Describe<HUDOrder>& panel) { panel.field("icons", &HUDOrder::icons); }

void HUDOrder::update() {
    if (!Tess::BCS || values.empty()) return;
    const bool waits = waitsForOpponents();
    if (waits) toldAt_ = gameTime();    // the order is still to be read
    const std::string& what = waits ? Localize::ui_waitForOthers : order_;
    values[0]->object().setActive(!what.empty() && (waits || !isKnown()));
    values[0]->setValue(what);
    const auto type = static_cast<size_t>(Tess::BCS->gameType);
    if (type < icons.size()) values[0]->sprite->setSprite(icons[type]);
}

void HUDOrder::orderGiven(const std::string& what) {
    order_ = what;
    toldAt_ = gameTime();
}

void HUDOrder::fightShown(bool on) {
    if (on) toldAt_ = gameTime();
}

// The goal of these battles never changes, so the line only hides enemies after a while.
bool HUDOrder::isKnown() const {
    constexpr float readFor = 10;    // seconds
    const GameTypeTraits& traits = rules().traits();
    const bool hasOneGoal = traits.isDeathmatch || traits.scoresByKills || traits.type == GameType::dominating;
    return hasOneGoal && gameTime() > toldAt_ + readFor;
}

bool HUDOrder::waitsForOpponents() {
    const GameTypeTraits& traits = rules().traits();
    if (!Tess::BCS->ps || !traits.isOffered || traits.hasZombies || traits.hasMonsters) return false;
    const auto& players = Tess::BCS->playersInfo;
    auto has = [&](int side) {
        return std::ranges::any_of(players, [&](const PlayerInfo& row) { return row.ps && row.ps->team == side; });
    };
    if (traits.choosesSides) return !has(0) || !has(1);
    return std::ranges::count_if(players, [](const PlayerInfo& row) { return bool(row.ps); }) < 2;
}

// Flags

void HUDFlags::describe(Describe<HUDFlags>& panel) { panel.field("away", &HUDFlags::away); }

void HUDFlags::flagsMoved(const std::vector<std::string>& where) {
    object().setActive(true);
    for (size_t i = 0; i < std::min(where.size(), values.size()); ++i) {
        values[i]->setValue(where[i]);
        if (i < away.size()) away[i]->setAlpha(where[i] == Localize::flag_at_home ? 0 : 1);
    }
}

}
