#include "game/menus/PrivateRoomMenu.h"

#include "engine/base/Random.h"
#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/core/shownName.h"
#include "game/net/OnlineManager.h"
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
        .field("battle", &PrivateRoomMenu::battle)
        .field("about", &PrivateRoomMenu::about)
        .field("missing", &PrivateRoomMenu::missing)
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
    info_ = readRoom({room->name(), 0, 0, room->properties});
    gameType_ = info_.type();
    map_ = info_.roomType;
    hasTeams_ = traitsOf(gameType_).choosesSides;
    isSpectator_ = OnlineManager::watches();
    if (isSpectator_)
        realtime().player().properties.set("t", spectator);
    else if (hasTeams_ && myTeam() == noTeam)    // a returning player already has a team
        realtime().player().set({{"t", 0}});

    const bool inLists = hasTeams_ && !info_.isSquad;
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
    if (!realtime().room()) {    // a lost connection: the last list stays until the client is back
        lastTeam_ = myTeam();
        return;
    }
    showPlayers();
    tellWhatComes();
}

void PrivateRoomMenu::tellWhatComes() {
    battle->setText(battleOf(info_));
    const Ref<NetworkRoom> room = realtime().room();
    const Ref<NetworkPlayer> master = room ? room->master() : nullptr;
    if (!master) return;
    const std::string name = calledRoom(info_.name);
    const std::string starts = master->isLocal()
                                   ? Localize::T("You start the battle.")
                                   : formatText(Localize::T("{0} starts the battle."), shownName(master->properties));
    about->setText(starts + (info_.isSquad ? " " + Localize::T("You all fight on one side.") : "") + " " +
                   formatText(Localize::T("Others find this room under FRIENDS by the name {0}."), name));

    int empty = -1;
    for (int team = 0; teams_.size() > 1 && team < std::ssize(teams_); ++team) {
        const bool hasPlayers = std::ranges::any_of(
            realtime().players(), [team](const Ref<NetworkPlayer>& player) { return teamOf(*player) == team; });
        if (!hasPlayers) empty = team;
    }
    missing->object().setActive(empty >= 0);
    missing->setText(Localize::T(empty == 0 ? "Nobody is red yet. One of you has to press JOIN there."
                                            : "Nobody is blue yet. One of you has to press JOIN there."));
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
    MapId map = map_;
    if (info_.isSquad || !playableMap(gameType_, map)) {    // a squad gets a random map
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

// The relay doesn't know a side that was chosen while the line was dying or gone. The battle may begin at once.
void PrivateRoomMenu::roomJoined() {
    if (lastTeam_ != noTeam && lastTeam_ != myTeam()) realtime().player().set({{"t", lastTeam_}});
}

void PrivateRoomMenu::joinFailed(wire::Reason reason) {
    const bool isGone = reason == wire::Reason::noSuchRoom;    // the server was started again
    goHome(isGone ? Localize::T("The room is gone. Make a new one") : tellWhy(reason));
}

void PrivateRoomMenu::goHome(const std::string& why) {
    SystemMessages::tellInMenu(why);
    world().load("MainMenu");
}

void PrivateRoomMenu::onBack() {
    realtime().leaveRoom();
    world().load("MainMenu");
}

}
