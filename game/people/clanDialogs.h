#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "game/core/MapTable.h"
#include "game/people/ClansMenu.h"
#include "game/ui/UIPopupListEx.h"

namespace tess {

// Shows a clan with its results, and buttons to join it or to challenge it.
class ClanDialog : public Component {
    COMPONENT(ClanDialog, Component)

public:
    Ref<Label> title, shortName, home, wins, loses, prc;
    Ref<Button> btn, warBtn;    // buttons to join and to challenge the clan
    Ref<Label> blocked;         // the reason why the player can't join
    Ref<ClansListTab> owner;    // the list that has opened this dialog

    void setInfo(const ClanInfo& clan);
    void Show(int applications, bool hasApplied, bool canJoin);
    void onJoin();
    void onHomeClick();
    void onWarBtn();

private:
    ClanInfo _info;
};

// The form to found or change a clan.
class MyClanDialog : public Component {
    COMPONENT(MyClanDialog, Component)

public:
    Ref<TextInput> title, shortName, home;
    Ref<Button> create, save;
    Ref<ClansMyTab> owner;

    void edit(ClansMyTab& tab, const std::optional<ClanInfo>& clan);    // without `clan` the player founds a new one
    void onJoin();

private:
    void showWaiting(bool waits);    // true while the server hasn't answered
    std::optional<ClanInfo> _info;
};

// Lets the player choose the map of a clan war.
class ClanWarDialog : public Component {
    COMPONENT(ClanWarDialog, Component)

public:
    Ref<UIPopupListEx> map;
    int p1 = 0, p2 = 0;    // ids of the two clans

    void Open(int ownClan, int otherClan);
    void onBtn();

private:
    List<MapId> _mapsIndex;
};

}
