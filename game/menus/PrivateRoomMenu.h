#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/scene/Template.h"
#include "game/core/GameType.h"
#include "game/hud/TeamShortList.h"
#include "game/net/RoomsInfo.h"
#include "game/ui/TabRow.h"

#include <map>

namespace tess {

class NetworkPlayer;

// The lobby of a private room or a squad. It lists the players of both sides until the master starts the battle.
class PrivateRoomMenu : public Component, public RealtimeListener {
    COMPONENT(PrivateRoomMenu, Component)

public:
    List<Ref<Object>> modes;    // one list for all players; one for each team
    Asset<Template> row;
    Ref<Object> startButton;    // only the master sees it
    Ref<Label> battle;          // the battle and the map that come
    Ref<Label> about;           // who starts it, and how others find the room
    Ref<Label> missing;         // tells that a side has no players

    void OnJoinTeam();    // joins the team whose button was pressed
    void onPlay();
    void onBack();

protected:
    void created() override;
    void start() override;
    void update() override;
    void destroyed() override;
    void roomChanged(const Table& changes, const Ref<NetworkPlayer>& writer) override;
    void disconnected() override;
    void roomJoined() override;
    void joinFailed(wire::Reason reason) override;

private:
    void goHome(const std::string& why);
    int myTeam() const;
    Ref<TeamShortList> listOf(const NetworkPlayer& player) const;
    void showPlayers();
    void tellWhatComes();

    RoomsInfo info_;
    GameType gameType_ = GameType::none;
    int map_ = 0;    // map that was chosen with the room
    bool hasTeams_ = false;
    bool isSpectator_ = false;
    int reconnects_ = 0;
    int lastTeam_ = -1;    // the player's own choice when the connection was lost; −1: none
    std::vector<Ref<TeamShortList>> teams_;
    std::map<int, Ref<TabRow>> rows_;    // by player number
};

}
