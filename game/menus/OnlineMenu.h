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

// On the button of a game type.
class OnlineModePlay : public Component {
    COMPONENT(OnlineModePlay, Component)

public:
    GameType mode = GameType::hide;
    int mapIndex = -1;    // any
    Name icon;
    Ref<Toggle> startButton;
    Ref<Label> servers, players;
};

// The page where the player chooses what to play. While it is shown the client stays connected, and it tells how many
// others there are.
class OnlineMenu : public Component, public RealtimeListener {
    COMPONENT(OnlineMenu, Component)

public:
    static inline GameType gameMode = GameType::shooter;
    List<Ref<OnlineModePlay>> Gamemodes;    // the first one tells how many rooms there are
    Ref<Sprite> icoMode;                    // of the chosen one
    Ref<Label> onlineLabel, regionLabel;
    List<int> needLevelMode;     // by game type; 0 where nothing is said
    bool CanPlayMode(int gameType) const;

    void onMode();             // another one was chosen
    void onGameTypeClick();    // into a battle of the chosen type, or to the friends
    void onMatchMake();        // into any running battle of the usual type
    void onCreateServer();
    void onSelectRegion();

    // On: quick play; off: the lobby where friends meet.
    Ref<Toggle> toggle;
    Ref<Image> ModeBG;
    List<Asset<Texture>> txturs;    // behind the page when it is on, and off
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
    bool isValid_ = false;    // the number of rooms on the screen
};

}
