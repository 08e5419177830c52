#include "game/hud/ScoreBoard.h"

#include "engine/base/format.h"
#include "engine/net/NetworkPlayer.h"
#include "engine/scene/World.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Zoom.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/progress/MissionBox.h"
#include "game/rules/GameTypeControllerBase.h"

#include <algorithm>

namespace tess {

namespace {

constexpr int spectators = -2;    // the team of spectators in the table

}

std::string ratioOf(int frags, int deaths) {
    return formatNumber(static_cast<float>(frags) / static_cast<float>(std::max(deaths, 1)), "0.0");
}

namespace {

void fill(TabRow& row, const Battle::PlayerInfo& player) {
    row.id = player.onlineId;
    row.UID = player.UID;
    row.name->setText(player.Name);
    row.name->setAlpha(player.ps && (!player.ps->dead || player.ps->escaped) ? 1 : 0.5f);
    row.setIsCurrent(row.id == Tess::BCS->playerId());
    row.showRank(player.Level);
    const std::string texts[] = {std::to_string(player.Level + 1), ratioOf(player.Frags, player.Deaths),
                                 std::to_string(player.Frags), std::to_string(player.Deaths)};
    for (size_t i = 0; i < std::min(row.cols.size(), std::size(texts)); ++i) row.cols[i]->setText(texts[i]);
}

}

// Rows

Ref<TabRow> PlayerRows::row(int id) const {
    auto found = _dict.find(id);
    return found == _dict.end() ? nullptr : found->second;
}

void PlayerRows::add(Object& container, const Asset<Template>& row, const Battle::PlayerInfo& player) {
    // A player without an avatar has no network id yet, so his player number is the key.
    const int key = player.onlineId >= 0 || !player.pp ? player.onlineId : -2 - player.pp->number();
    Ref<TabRow>& line = _dict[key];
    if (!line) line = copy(row, container).get<TabRow>();
    if (!line) return;
    fill(*line, player);
    if (line->object().siblingIndex() != seen_.size()) line->object().setSiblingIndex(seen_.size());
    seen_.push_back(key);
}

int PlayerRows::show(Object& container, const Asset<Template>& row, size_t most, size_t columns,
                     std::vector<const Battle::PlayerInfo*> listed) {
    const auto own = std::ranges::find(listed, Tess::BCS->playerId(), &Battle::PlayerInfo::onlineId);
    if (own != listed.end() && static_cast<size_t>(own - listed.begin()) >= most) listed[most - 1] = *own;
    listed.resize(std::min(listed.size(), most));
    seen_.clear();
    const size_t lines = (listed.size() + columns - 1) / columns;
    for (size_t line = 0; line < lines; ++line) {    // the layout arranges the rows line by line
        for (size_t i = line; i < listed.size(); i += lines) add(container, row, *listed[i]);
    }
    return end();
}

int PlayerRows::end() {
    std::erase_if(_dict, [&](const auto& known) {
        if (std::find(seen_.begin(), seen_.end(), known.first) != seen_.end()) return false;
        if (known.second) {
            known.second->object().setActive(false);
            destroy(known.second->object());
        }
        return true;
    });
    return static_cast<int>(seen_.size());
}

// Tables

void Tab::describe(Describe<Tab>& tab) {
    tab.field("row", &Tab::rowTemplate)
        .field("title", &Tab::title)
        .field("mapname", &Tab::mapname)
        .field("timer", &Tab::timer)
        .field("isFinal", &Tab::isFinal)
        .field("most", &Tab::most)
        .field("mostOnPhones", &Tab::mostOnPhones);
}

size_t Tab::rowsThatFit() const { return static_cast<size_t>(Zoom::forFingers ? mostOnPhones : most); }

void Tab::showClock(const std::string& time) {
    if (!timer) return;
    timer->setText(time);
    timer->object().setActive(!time.empty());
}

void Tab::update() {
    if (!Tess::BCS) return;
    showPlayers();
    if (isFinal) setEnabled(false);
}

void Tab::UpdateTitle() {
    if (!Tess::BCS) return;
    const size_t type = static_cast<size_t>(Tess::BCS->gameType);
    title->setText(type < Localize::gameTypeStr.size() ? Localize::gameTypeStr[type] : "locale not set");
    Asset<TempMap> map = Tess::OH ? Tess::OH->tempMap : nullptr;
    if (!map) return;
    const bool isBuiltIn = map->Id >= 0 && static_cast<size_t>(map->Id) < Localize::buildinMapName.size();
    const std::string place = isBuiltIn ? Localize::buildinMapName[static_cast<size_t>(map->Id)]
                                        : MissionBox::FindMissionById(map->missionId).title;
    const int enough = rules().enoughPoints();
    const bool ranOut = isFinal && Tess::BCS->isTimeOver() && rules().traits().mode != GameMode::cooperative;
    mapname->setText(ranOut       ? place + ". " + Localize::BCS_endGame_timeout
                     : enough > 0 ? formatText(Localize::T("{0}, first to {1}"), place, enough)
                                  : place);
}

void DmTab::describe(Describe<DmTab>& tab) {
    tab.field("container", &DmTab::container).field("secondHead", &DmTab::secondHead);
}

void DmTab::showPlayers() {
    if (!container) return;
    const size_t columns = secondHead ? 2 : 1;
    const int players = rows_.show(
        *container, rowTemplate, [](const auto& player) { return player.Team != spectators; }, rowsThatFit() * columns,
        columns);
    if (secondHead) secondHead->setActive(players > 1);
    if (secondHead) container->get<Grid>()->setColumns(players > 1 ? 2 : 1);
}

void TabHead::describe(Describe<TabHead>& head) { head.field("title", &TabHead::title).field("info", &TabHead::info); }

void TeamTab::describe(Describe<TeamTab>& tab) {
    tab.field("containers", &TeamTab::containers).field("heads", &TeamTab::heads);
}

void TeamTab::showPlayers() {
    for (size_t team = 0; team < containers.size(); ++team) UpdateCol(team);
}

void TeamTab::UpdateCol(size_t team) {
    if (team < heads.size()) {
        const bool hasZombies = traitsOf(Tess::BCS->gameType).hasZombies;
        heads[team]->title->setText(hasZombies ? Localize::T(team == 0 ? "Zombies" : "People") : Localize::teamName[team]);
        const PlayersTable::Count count = Tess::BCS->count();
        const int saved = count.living[team] + (team == 1 ? count.escaped : 0);
        heads[team]->info->setText(std::to_string(hasZombies ? saved : Tess::BCS->teamScore[team]));
    }
    rows_[team].show(
        *containers[team], rowTemplate, [&](const auto& player) { return player.Team == static_cast<int>(team); },
        rowsThatFit());
}

void ScoreBoard::describe(Describe<ScoreBoard>& board) {
    board.field("dm", &ScoreBoard::dm).field("team", &ScoreBoard::team);
}

Ref<Tab> ScoreBoard::tabOf(GameType type) const {
    const ScoreTable scores = traitsOf(type).scores;
    return scores == ScoreTable::players ? dm : scores == ScoreTable::sides ? team : nullptr;
}

void ScoreBoard::BeginGame() {
    if (!Tess::BCS) return;
    const Ref<Tab> shown = tabOf(Tess::BCS->gameType);
    for (const Ref<Tab>& tab : {dm, team}) {
        if (tab) tab->object().setActive(tab == shown);
    }
}

}
