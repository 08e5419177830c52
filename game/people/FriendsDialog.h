#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "game/platform/records.h"

namespace tess {

// A row with a friend, or with a player who asks for friendship.
class UIFriendsItem : public Component {
    COMPONENT(UIFriendsItem, Component)

public:
    Ref<Label> title, id;
    Ref<Image> ava;
    Ref<Button> apply, reject;
    Asset<FriendRecord> fr;

    void show(const Asset<FriendRecord>& record);
    void onApply();
    void onReject();
    void onItemClick();    // opens the friend's page on the network
};

// The player's friends, the requests for friendship, and a page to ask other players by their short ids.
class FriendsDialog : public Component {
    COMPONENT(FriendsDialog, Component)

public:
    static constexpr int friendsTab = 0, questionsTab = 1, addTab = 2;
    static constexpr size_t mostRows = 300;

    List<Ref<Grid>> lists;    // the lists of the first two tabs
    Asset<Template> itemTemplate;
    List<Ref<Object>> tabs;
    List<Ref<Toggle>> filters;    // in the order of the tabs
    Ref<Label> myLabel, emptyLabel;
    Ref<TextInput> otherLabel;
    Ref<Button> inviteSN;

    void onToggle();
    void onSendReq();
    void onInviteSN();
    void SetType(UIFriendsItem& item, int relation);
    void ans907(const std::string& answer);
    void FrindProfilesUpdate() { Invalidate(); }
    void OpenTab(int tab);
    void Invalidate();

protected:
    void enabled() override;

private:
    int _current = friendsTab;
};

bool hasAny(FriendRecord::Relation relation);    // true if the player's list of friends has such a relation

// Shows a mark while there are requests for friendship. Asks the server for new ones from time to time.
class FriendNews : public Component {
    COMPONENT(FriendNews, Component)

public:
    Ref<Object> mark;
    void FrindProfilesUpdate();
    void look();

protected:
    void enabled() override;
};

// A friend on the player's network who can be invited.
class InviteItem : public Component {
    COMPONENT(InviteItem, Component)

public:
    Ref<Label> title;
    Ref<Object> mode;    // marks friends who were already invited
    std::string uid;
    void onItemClick();
};

class InviteDialog : public Component {
    COMPONENT(InviteDialog, Component)

public:
    Ref<Grid> container;
    Asset<Template> itemTemplate;
    List<Asset<FriendRecord>> items;
    void onTopDone(const List<Asset<FriendRecord>>& friends);

protected:
    void enabled() override;
};

}
