#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "game/menus/RoomItem.h"
#include "game/net/RoomsInfo.h"

#include <map>

namespace tess {

// The rooms in which the player's friends are, all of them or those of one game type; or the rooms whose name he has typed.
class FriendsLobbyMenu : public Component, public RealtimeListener {
    COMPONENT(FriendsLobbyMenu, Component)

public:
    static constexpr size_t mostRows = 100;

    Ref<Grid> container;
    Asset<Template> itemTemplate;    // with a RoomItem
    List<Name> modeSprites;          // by game type
    List<Ref<Toggle>> modes;         // each with an IndexItem: a game type, or 0 for all of them
    Ref<Label> modeLock;             // says from which level on the chosen type can be played
    List<int> needLevelMode;         // by game type; 0 where nothing is said
    int currentMode = 0;
    Ref<Label> friendsInGame;    // says why there is no room
    Ref<Object> buttonAddFriends;
    Ref<TextInput> findLabel;
    float fullUpdateDelay = 10;

    void onFind();
    void onFindFrinds();
    void onItemClick(const RoomsInfo& room);
    void onCreateServer();
    void onCreateSquad();
    void onGameTypeClick();
    void onMatchMake();
    bool CanPlayMode(int gameType) const;
    void FrindProfilesUpdate();
    List<RoomsInfo> selectRoomsFriends() const;
    void Invalidate();

protected:
    void created() override;
    void start() override;
    void enabled() override;
    void update() override;
    void destroyed() override;
    void roomListReceived() override { valid_ = false; }
    void roomListUpdated() override;
    void friendsFound() override { valid_ = false; }

private:
    void show(RoomItem& row, const RoomsInfo& room) const;

    std::map<std::string, Ref<RoomItem>> hash_;    // by the room's name
    std::string findRoomName_;
    float fullUpdate_ = 0, nextFindUpdate_ = 0, nextLook_ = 0;
    bool valid_ = false;
};

// On the button of a row.
class RoomButton : public Component {
    COMPONENT(RoomButton, Component)

public:
    Ref<Label> who;    // names of the friends in that room
    void onItemClick();
};

}
