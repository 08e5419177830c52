#pragma once

#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "game/core/GameType.h"
#include "game/core/MapTable.h"
#include "game/ui/UIPopupListEx.h"

namespace tess {

// Creates a room. The player chooses game type and map, and may set a password.
class NewServerDialog : public Component {
    COMPONENT(NewServerDialog, Component)

public:
    Ref<UIPopupListEx> gametype, map;
    Ref<TextInput> password;
    Ref<Toggle> privateToggle, spectatorToggle;
    Ref<Label> access;           // tells whether the room will ask for a password
    std::function<void()> cb;    // set by the opener; gets the player's choice, and no public room is made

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
    void update() override;

private:
    List<GameType> itemsIndex_;
    List<MapId> mapsIndex_;
};

// Lets the player choose the region of the realtime service.
class SelectServerDialog : public Component {
    COMPONENT(SelectServerDialog, Component)

public:
    Ref<UIPopupListEx> gametype;    // codes of the regions
    void onSelectBtn();

protected:
    void start() override;
};

// Asks for a line of text, for example for a search.
class FindDialog : public Component {
    COMPONENT(FindDialog, Component)

public:
    static inline Ref<FindDialog> instance;    // the dialog that was confirmed last
    Ref<Label> title;
    Ref<TextInput> input;
    std::function<void()> onFind;

    void Open(const std::string& text, std::function<void()> callback, Validation validation);
    void OnClick();

protected:
    void enabled() override;
};

}
