#include "game/menus/PrivateRoomMenu.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/core/shownName.h"
#include "game/net/matchmaking.h"
#include "game/net/tellWhy.h"
#include "game/platform/IPlatform.h"
#include "game/player/TessInput.h"
#include "game/rules/PlayersTable.h"
#include "game/ui/SystemMessages.h"

namespace tess {

namespace {

constexpr int noTeam = -1, spectator = -2;

int teamOf(const NetworkPlayer& player) { return player.properties["t"].as<int>(noTeam); }

}

void PrivateRoomMenu::describe(Describe<PrivateRoomMenu>& menu) {
    menu.field("modes", &PrivateRoomMenu::modes)
        .field("row", &PrivateRoomMenu::row)
        .field("startButton", &PrivateRoomMenu::startButton)
        .method("OnJoinTeam", &PrivateRoomMenu::OnJoinTeam)
        .method("onPlay", &PrivateRoomMenu::onPlay)
        .method("onBack", &PrivateRoomMenu::onBack);
}

void PrivateRoomMenu::created() { realtime().listeners.add(*this); }
void PrivateRoomMenu::destroyed() { realtime().listeners.remove(*this); }

void PrivateRoomMenu::start() {
    Tess::OH->EndLoading();
    Ref<NetworkRoom> room = realtime().room();
    if (!room) return onBack();
    const RoomsInfo info = readRoom({room->name(), 0, 0, {}});
    gameType_ = info.type();
    map_ = info.roomType;
    hasTeams_ = traitsOf(gameType_).choosesSides;
    isSpectator_ = room->properties["spectator"].as<std::string>("") == Tess::SN->playerUID;
    if (isSpectator_)
        realtime().player().properties.set("t", spectator);
    else if (hasTeams_ && myTeam() == noTeam)    // a returning player already has a team
        realtime().player().set({{"t", 0}});

    const bool inLists = hasTeams_ && !room->properties["squad"].as<bool>(false);
    for (size_t mode = 0; mode < modes.size(); ++mode) modes[mode]->setActive(mode == inLists);
    teams_ = modes[inLists]->getAllBelow<TeamShortList>();
    // A spectator has no side to choose.
    for (const Ref<TeamShortList>& team : teams_) {
        if (isSpectator_ && team->join) team->join->object().parent()->setActive(false);
    }
    // The master may have started the battle while this scene was loaded.
    if (room->properties.contains("m")) Tess::OH->StartGameLevel();
}

// Players

int PrivateRoomMenu::myTeam() const { return teamOf(realtime().player()); }

Ref<TeamShortList> PrivateRoomMenu::listOf(const NetworkPlayer& player) const {
    if (teams_.size() == 1) return teams_[0];
    const int team = teamOf(player);
    return team >= 0 && team < static_cast<int>(teams_.size()) ? teams_[team] : nullptr;
}

void PrivateRoomMenu::update() {
    if (TessInput::GetKeyDown(Key::Escape)) return onBack();
    if (startButton) startButton->setActive(realtime().player().isMaster());
    for (size_t team = 0; team < teams_.size(); ++team) {
        if (Ref<Button> join = teams_[team]->join) join->object().setActive(static_cast<int>(team) != myTeam());
    }
    showPlayers();
}

void PrivateRoomMenu::showPlayers() {
    std::map<int, Ref<TabRow>> shown;
    for (const Ref<NetworkPlayer>& player : realtime().players()) {
        Ref<TeamShortList> list = listOf(*player);
        if (!list) continue;
        Ref<TabRow> line = rows_[player->number()];
        if (!line)
            line = copy(row, *list->container).get<TabRow>();
        else if (line->object().parent() != list->container.get())
            line->object().setParent(list->container.get(), Reparent::resetPose);
        line->UID = player->nickname;
        line->name->setText(shownName(player->properties));
        line->setIsCurrent(player->isLocal());
        line->showRank(player->properties["l"].as<int>(0));
        shown[player->number()] = line;
    }
    for (const auto& [number, line] : rows_) {
        if (line && !shown.contains(number)) destroy(line->owner());
    }
    rows_ = std::move(shown);
    const Ref<NetworkRoom> room = realtime().room();
    const int seats = room ? room->maximum() / static_cast<int>(teams_.size()) : 0;
    for (const Ref<TeamShortList>& list : teams_) {
        const auto here = std::ranges::count_if(
            rows_, [&](const auto& row) { return row.second->object().parent() == list->container.get(); });
        list->showPlaces(static_cast<int>(here), seats);
    }
}

void PrivateRoomMenu::OnJoinTeam() {
    for (size_t team = 0; team < teams_.size(); ++team) {
        if (teams_[team]->join == Button::current) realtime().player().set({{"t", static_cast<int>(team)}});
    }
}

// Starting and leaving

void PrivateRoomMenu::onPlay() {
    if (!realtime().player().isMaster() || (hasTeams_ && myTeam() == noTeam)) return;
    const Ref<NetworkRoom> room = realtime().room();
    const bool isSquad = room->properties["squad"].as<bool>(false);    // a squad gets a random map
    MapId map = map_;
    if (isSquad || !playableMap(gameType_, map)) {
        auto maps = Tess::OH->mapTable.supporting(gameType_);
        if (maps.empty()) return;
        map = anyOf(maps)->Id;
    }
    room->set({{"m", map}});
}

void PrivateRoomMenu::roomChanged(const Table& changes, const Ref<NetworkPlayer>&) {
    if (changes.contains("m")) Tess::OH->StartGameLevel();
}

// The room keeps the place of a disconnected player. After the return he finds the others in the lobby or in the battle.
void PrivateRoomMenu::disconnected() {
    constexpr int mostReconnects = 3;
    if (reconnects_++ < mostReconnects && realtime().reconnectAndRejoin()) return;
    goHome(realtime().farewell() ? tellWhy(*realtime().farewell()) : Localize::BCS_endGame_lostConnection);
}

void PrivateRoomMenu::joinFailed(wire::Reason reason) { goHome(tellWhy(reason)); }

void PrivateRoomMenu::goHome(const std::string& why) {
    SystemMessages::tellInMenu(why);
    world().load("MainMenu");
}

void PrivateRoomMenu::onBack() {
    realtime().leaveRoom();
    world().load("MainMenu");
}

}
