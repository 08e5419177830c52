#pragma once

#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "game/core/GameType.h"
#include "game/core/MapTable.h"
#include "game/ui/UIPopupListEx.h"

namespace tess {

// Makes a room of the player's choice: its game type, its map and, if he likes, a password.
class NewServerDialog : public Component {
    COMPONENT(NewServerDialog, Component)

public:
    Ref<UIPopupListEx> gametype, map;
    Ref<TextInput> password;
    Ref<Toggle> privateToggle, spectatorToggle;
    std::function<void()> cb;    // set by the opener: takes the choice, instead of a public room being made

    GameType getGameType() const;
    MapId getMapId() const;
    std::string getPWD() const;
    void onGameType();
    void onToggle();
    void onToggleBreak();
    void onCreateClick();
    bool isSpectator() const { return spectatorToggle->value(); }

protected:
    void enabled() override;
    void start() override;

private:
    List<GameType> itemsIndex_;
    List<MapId> mapsIndex_;
};

// Chooses the region of the realtime service.
class SelectServerDialog : public Component {
    COMPONENT(SelectServerDialog, Component)

public:
    Ref<UIPopupListEx> gametype;    // the regions' codes
    void onSelectBtn();

protected:
    void start() override;
};

// Asks for a line of text, for instance to search for.
class FindDialog : public Component {
    COMPONENT(FindDialog, Component)

public:
    static inline Ref<FindDialog> instance;    // which was confirmed last
    Ref<Label> title;
    Ref<TextInput> input;
    std::function<void()> onFind;

    void Open(const std::string& text, std::function<void()> callback, Validation validation);
    void OnClick();

protected:
    void enabled() override;
};

}
