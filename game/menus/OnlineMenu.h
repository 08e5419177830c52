#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"
#include "game/core/GameType.h"
#include "game/net/RoomsInfo.h"

namespace tess {

// The button of a game type.
class OnlineModePlay : public Component {
    COMPONENT(OnlineModePlay, Component)

public:
    GameType mode = GameType::hide;
    int mapIndex = -1;    // −1: any map
    Name icon;
    Ref<Toggle> startButton;
    Ref<Label> servers, players;
    Ref<Label> pay;      // says whether battles of this type earn coins
    Ref<Object> coin;    // says so on phones, where it is shown or not

protected:
    void start() override;
};

// The page where the player chooses a game type. The client stays connected while the page is open, and the page shows the
// number of other players.
class OnlineMenu : public Component, public RealtimeListener {
    COMPONENT(OnlineMenu, Component)

public:
    static inline GameType gameMode = GameType::shooter;
    List<Ref<OnlineModePlay>> Gamemodes;    // the first one shows the number of rooms
    Ref<Sprite> icoMode;                    // icon of the chosen type
    Ref<Label> onlineLabel, regionLabel;
    Ref<Button> createButton;    // grey without VIP
    Ref<Label> playLabel;        // tells where the button leads that starts the battle
    List<int> needLevelMode;     // by game type; 0: no level is shown
    bool CanPlayMode(int gameType) const;

    void onMode();             // runs when another type was chosen
    void onGameTypeClick();    // opens a battle of the chosen type, or the friends' lobby
    void onMatchMake();        // joins any running battle of the usual type
    void onCreateServer();
    void onSelectRegion();

    // On: quick play. Off: the lobby where friends meet.
    Ref<Toggle> toggle;
    Ref<Image> ModeBG;
    List<Asset<Texture>> txturs;    // backgrounds for both states
    void Change();
    void onFriedsGame();

    void RoomListRefresh() { isValid_ = false; }
    static const List<RoomsInfo>& selectRooms();

protected:
    void start() override;
    void enabled() override;
    void update() override { Invalidate(); }
    void destroyed() override;

    void connected() override { isValid_ = false; }
    void disconnected() override;
    void roomListReceived() override { isValid_ = false; }
    void roomListUpdated() override { isValid_ = false; }

private:
    void Invalidate();
    void showRegion();
    bool isValid_ = false;    // false when the shown number of rooms is out of date
};

}
