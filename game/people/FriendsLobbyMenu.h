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

// Lists the rooms in which the player's friends are, or the rooms whose name he types. While the page is open, a lost
// connection is made again without a dialog, so the player can go on typing.
class FriendsLobbyMenu : public Component, public RealtimeListener {
    COMPONENT(FriendsLobbyMenu, Component)

public:
    static constexpr size_t mostRows = 100;

    Ref<Grid> container;
    Asset<Template> itemTemplate;    // has a RoomItem
    List<Name> modeSprites;          // by game type
    List<Ref<Toggle>> modes;         // each has an IndexItem with a game type, or 0 for the friends' rooms
    Ref<Label> modeLock;             // tells the level that the chosen type needs
    List<int> needLevelMode;         // by game type; 0: no level is shown
    int currentMode = 0;
    Ref<Label> friendsInGame;    // tells why no friend's room is listed
    Ref<Label> notFound;         // shown when no room has the typed name
    Ref<Object> buttonAddFriends;
    Ref<TextInput> findLabel;
    float fullUpdateDelay = 10;

    void onFind();
    void onFindFrinds();    // opens the page to add a friend
    void onFriends();       // opens the requests for friendship if there are any, or the list of friends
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
    void disconnected() override { valid_ = false; }
    void roomListReceived() override { valid_ = false; }
    void roomListUpdated() override;
    void friendsFound() override { valid_ = false; }

private:
    void show(RoomItem& row, const RoomsInfo& room) const;

    std::map<std::string, Ref<RoomItem>> hash_;    // by name of the room
    std::string findRoomName_;
    float fullUpdate_ = 0, nextFindUpdate_ = 0, nextLook_ = 0;
    bool valid_ = false;
};

// The button in a room's row.
class RoomButton : public Component {
    COMPONENT(RoomButton, Component)

public:
    Ref<Label> who;    // names of the friends in that room
    void onItemClick();
};

}
