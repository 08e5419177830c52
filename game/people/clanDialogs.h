#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "game/core/MapTable.h"
#include "game/people/ClansMenu.h"
#include "game/ui/UIPopupListEx.h"

namespace tess {

// The card of a clan: its record, and buttons to join or to fight it.
class ClanDialog : public Component {
    COMPONENT(ClanDialog, Component)

public:
    Ref<Label> title, shortName, home, wins, loses, prc;
    Ref<Button> btn, warBtn;    // to join; to fight
    Ref<Label> blocked;         // why the player can't join
    Ref<ClansListTab> owner;    // the list that has opened it

    void setInfo(const ClanInfo& clan);
    void Show(int applications, bool hasApplied, bool canJoin);
    void onJoin();
    void onHomeClick();
    void onWarBtn();

private:
    ClanInfo _info;
};

// Founds a clan, or changes one.
class MyClanDialog : public Component {
    COMPONENT(MyClanDialog, Component)

public:
    Ref<TextInput> title, shortName, home;
    Ref<Button> create, save;
    Ref<ClansMyTab> owner;

    void edit(ClansMyTab& tab, const std::optional<ClanInfo>& clan);    // none: a new one
    void onJoin();

private:
    void showWaiting(bool waits);    // for the server's answer
    std::optional<ClanInfo> _info;
};

// Chooses the map of a clan war.
class ClanWarDialog : public Component {
    COMPONENT(ClanWarDialog, Component)

public:
    Ref<UIPopupListEx> map;
    int p1 = 0, p2 = 0;    // the clans

    void Open(int ownClan, int otherClan);
    void onBtn();

private:
    List<MapId> _mapsIndex;
};

}
