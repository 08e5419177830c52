#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"
#include "game/server/Clans.h"
#include "game/ui/toggles.h"
#include "services/gameserver/requests.h"

#include <functional>

namespace tess {

// The page of the clans, with the player's own clan.
class ClansMenu : public Component {
    COMPONENT(ClansMenu, Component)

public:
    Ref<Object> clanwar;          // button for the clan's owner, and for members while a war of the clan has free places
    List<Ref<Toggle>> filters;    // filters[i] shows tabs[i]
    List<Ref<Object>> tabs;
    void onFilter();

protected:
    void created() override;
    void enabled() override;
    void update() override;
};

// Shows a mark while players ask the owner of a clan to join.
class ClanNews : public Component {
    COMPONENT(ClanNews, Component)

public:
    Ref<Object> mark;

protected:
    void update() override;
};

// A clan in the list.
class ClanItem : public Component {
    COMPONENT(ClanItem, Component)

public:
    Ref<Label> title, nnplayers, prc;
    Ref<Sprite> mode;
    int id = 0;
    ClanInfo info;
    void onItemClick();
};

class ClansListTab : public Component {
    COMPONENT(ClansListTab, Component)

public:
    static constexpr int daycount[] = {1, 7, 30, 0};    // days that the list covers; 0: all time
    static constexpr size_t moreRows = 100;

    Ref<Grid> container;
    Ref<DayToggle> daytoggle;
    Ref<Label> emptyLabel;
    Asset<Template> itemTemplate;    // has a ClanItem
    List<ClanInfo> items;
    std::map<int, bool> xref;    // clans that the player has applied to
    bool valid = true;
    size_t visibleLimit = moreRows;

    void onDayToggle();
    void onFind();
    void onScroll();    // adds rows when the end of the list comes into view
    void onItemClick(const ClanItem& row);
    void join(int clan);

protected:
    void enabled() override;
    void update() override;

private:
    void load(ServerRequest request);
    void rebuild();

    std::map<int, Ref<ClanItem>> _hash;    // by clan id
};

// A member of the player's clan, or a player who asks to join.
class MemberItem : public Component {
    COMPONENT(MemberItem, Component)

public:
    Ref<Button> yes, no;
    Ref<Label> title, id, prc;
    ClanMember info;
    void OnClickItem();
    void OnClickYes();
    void OnClickNo();
};

class ClansMyTab : public Component {
    COMPONENT(ClansMyTab, Component)

public:
    Ref<Label> clanname;
    Ref<Object> addslot, leave, myclan, editclan;
    Ref<Toggle> invmode;    // lists the applications instead of the members
    Ref<Button> addbtn;
    Ref<Grid> container;
    Ref<Label> emptyLabel;           // shown when there are no applications
    Asset<Template> itemTemplate;    // has a MemberItem
    List<ClanMember> items, members, votes;

    void LoadAndShow();
    void BuyNewMapDone() { draw(); }

    void onBuySlot();
    void onEdit();
    void onStats();
    void onDelete();
    void onLeaveClick();
    void onInviteTogle();
    void onOpenWar();
    // Ask the server to found or change a clan. `answered` gets the reason of a refusal, or an empty text after a success.
    using Answered = std::function<void(const std::string& refusal)>;
    void createClan(const ClanInfo& clan, Answered answered);
    void updateClan(const ClanInfo& clan, Answered answered);
    void onMember(const ClanMember& member);
    void decide(MemberItem& row, bool accepts);

protected:
    void enabled() override;

private:
    void onLoaded(const std::string& answer);
    void draw();
    // Sends a change, and reloads the page after the answer.
    void change(ServerRequest request, Answered answered);
    void sendDecision(const ClanMember& member, bool accepts);

    std::map<int, Ref<MemberItem>> _hash;    // by account
    int shownClan_ = 0;                      // the clan whose members are known; 0 before the first answer
};

}
