#include "game/people/FriendsDialog.h"

#include "engine/base/format.h"
#include "engine/graphics/TextLayout.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/World.h"
#include "game/core/AuxFunc.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/platform/PlatformMobile.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/Tes2UI.h"

#include <algorithm>
#include <charconv>
#include <map>

namespace tess {

namespace {

using enum FriendRecord::Relation;
constexpr int askedTooMany = 4;    // the server's answer when the player has too many open requests

void tellOfAsking(int relation) {
    SystemMessages::tellInMenu(Localize::T(relation == isFriend       ? "You are friends now"
                                           : relation == isAsked      ? "Done. Now it is up to your friend"
                                           : relation == askedTooMany ? "You have asked enough players for now"
                                                                      : "Nobody has this id"));
}

}

void UIFriendsItem::describe(Describe<UIFriendsItem>& item) {
    item.field("title", &UIFriendsItem::title)
        .field("id", &UIFriendsItem::id)
        .field("ava", &UIFriendsItem::ava)
        .field("apply", &UIFriendsItem::apply)
        .field("reject", &UIFriendsItem::reject)
        .method("onApply", &UIFriendsItem::onApply)
        .method("onReject", &UIFriendsItem::onReject)
        .method("onItemClick", &UIFriendsItem::onItemClick);
}

void UIFriendsItem::show(const Asset<FriendRecord>& record) {
    fr = record;
    title->setText(strip(record->name));
    id->setText(formatText(Localize::T("id {0}"), formatNumber(record->id, "X")));
    apply->object().setActive(record->relation == asks);
    if (record->tx) ava->setTexture(record->tx);
}

void UIFriendsItem::onApply() { object().getInParents<FriendsDialog>()->SetType(*this, isFriend); }
void UIFriendsItem::onReject() {
    auto reject = [self = Ref(*this)] {
        if (self) self->object().getInParents<FriendsDialog>()->SetType(*self, rejected);
    };
    if (fr->relation != isFriend) return reject();
    Tes2UI::MessageBox(formatText(Localize::T("No longer be friends with {0}?"), strip(fr->name)), reject);
}
void UIFriendsItem::onItemClick() { Tess::SN->gotoUserByUID(fr->uid); }

void FriendsDialog::describe(Describe<FriendsDialog>& dialog) {
    dialog.field("lists", &FriendsDialog::lists)
        .field("itemTemplate", &FriendsDialog::itemTemplate)
        .field("tabs", &FriendsDialog::tabs)
        .field("filters", &FriendsDialog::filters)
        .field("myLabel", &FriendsDialog::myLabel)
        .field("emptyLabel", &FriendsDialog::emptyLabel)
        .field("otherLabel", &FriendsDialog::otherLabel)
        .field("inviteSN", &FriendsDialog::inviteSN)
        .method("onToggle", &FriendsDialog::onToggle)
        .method("onSendReq", &FriendsDialog::onSendReq)
        .method("onInviteSN", &FriendsDialog::onInviteSN)
        .method("OpenTab", &FriendsDialog::OpenTab)
        .method("FrindProfilesUpdate", &FriendsDialog::FrindProfilesUpdate);
}

void FriendsDialog::enabled() {
    inviteSN->object().setActive(Tess::SN->canInviteFriends());
    myLabel->setText(formatNumber(Tess::GPS->playerId, "X"));
    Tess::OH->UpdateFriendList();
    OpenTab(_current);
}

void FriendsDialog::OpenTab(int tab) {
    filters[static_cast<size_t>(tab)]->setValue(true);
    _current = tab;
    for (int i = 0; i < static_cast<int>(tabs.size()); ++i) tabs[static_cast<size_t>(i)]->setActive(i == tab);
    Invalidate();
}

void FriendsDialog::onToggle() {
    const auto chosen = std::ranges::find(filters, Toggle::current);
    if (chosen == filters.end() || !(*chosen)->value()) return;
    OpenTab(static_cast<int>(chosen - filters.begin()));
    if (_current != addTab) Tess::OH->UpdateFriendList();
}

// Friends who are still listed keep their rows, so that no row is replaced under a finger.
void FriendsDialog::Invalidate() {
    emptyLabel->object().setActive(false);
    if (_current == addTab) return;
    const Ref<Grid>& list = lists[static_cast<size_t>(_current)];
    std::map<const FriendRecord*, Ref<UIFriendsItem>> former;
    for (const Ref<Object>& row : list->items()) former[row->get<UIFriendsItem>()->fr.get()] = row->get<UIFriendsItem>();
    const int relation = _current == friendsTab ? isFriend : asks;
    const auto& friends = Tess::OH->friends;
    int rows = 0;
    for (size_t i = 0; i < std::min(friends.size(), mostRows); ++i) {
        if (friends[i]->relation != relation || friends[i]->id == 0) continue;
        const auto known = former.extract(friends[i].get());
        const Ref<UIFriendsItem> row = known ? known.mapped() : copy(itemTemplate, list->object()).get<UIFriendsItem>();
        row->show(friends[i]);
        ++rows;
    }
    for (const auto& [friendOfRow, row] : former) destroy(row->owner());
    emptyLabel->object().setActive(rows == 0);
    emptyLabel->setText(Localize::T(_current == friendsTab ? "You have no friends here yet" : "Nobody has asked you"));
}

void FriendsDialog::SetType(UIFriendsItem& item, int relation) {
    item.fr->relation = relation;
    Tess::SS->Request(requests::answerFriend(item.fr->id, relation),
                      {*Tess::OH, [relation](const std::string& answer) {
                           if (relation == isFriend && TryConvert::ToInt(answer) != isFriend)
                               SystemMessages::tellInMenu(Localize::T("This player no longer asks to be your friend"));
                           Tess::OH->UpdateFriendList();
                       }});
    Invalidate();
}

void FriendsDialog::onSendReq() {
    const std::string_view typed = StringExtensions::Trimmed(otherLabel->value());
    uint32_t account = 0;
    const char* end = typed.data() + typed.size();
    if (typed.empty()) return otherLabel->setFocus(true);
    if (std::from_chars(typed.data(), end, account, 16).ptr != end) return tellOfAsking(rejected);
    if (account == static_cast<uint32_t>(Tess::GPS->playerId))
        return SystemMessages::tellInMenu(Localize::T("This is your own id"));
    Tess::SS->Request(requests::askFriend(account), {*Tess::OH, [self = Ref(*this)](const std::string& answer) {
                                                         tellOfAsking(TryConvert::ToInt(answer));
                                                         if (self) self->ans907(answer);
                                                     }});
}

void FriendsDialog::ans907(const std::string& answer) {
    const int relation = TryConvert::ToInt(answer);
    if (relation != isFriend && relation != isAsked) return;    // the typed id stays, so that the player can correct it
    otherLabel->setValue("");
    Tess::OH->UpdateFriendList();
}

bool hasAny(FriendRecord::Relation relation) {
    return Tess::OH && std::ranges::any_of(Tess::OH->friends, [&](const Asset<FriendRecord>& one) {
               return one->relation == relation && one->id != 0;
           });
}

void FriendNews::describe(Describe<FriendNews>& news) {
    news.field("mark", &FriendNews::mark)
        .method("FrindProfilesUpdate", &FriendNews::FrindProfilesUpdate)
        .method("look", &FriendNews::look);
}

void FriendNews::enabled() {
    constexpr float pause = 20;    // seconds
    FrindProfilesUpdate();
    if (!isInvoking("look")) invokeRepeating("look", pause, pause);
}

void FriendNews::look() {
    if (object().isActive() && Tess::OH) Tess::OH->UpdateFriendList();
}

void FriendNews::FrindProfilesUpdate() { mark->setActive(hasAny(asks)); }

// Pages of social networks show their own box for invitations.
void FriendsDialog::onInviteSN() {
    if (Tess::SN->isMobile())
        Tes2UI::FindAndOpenDialog("dialog_invite");
    else
        Tess::SN->InviteFrends();
}

void InviteItem::describe(Describe<InviteItem>& item) {
    item.field("title", &InviteItem::title).field("mode", &InviteItem::mode).method("onItemClick", &InviteItem::onItemClick);
}

void InviteItem::onItemClick() {
    mode->setActive(true);
    if (Ref<PlatformMobile> host = Tess::SN.as<PlatformMobile>()) host->Invite(uid);
}

void InviteDialog::describe(Describe<InviteDialog>& dialog) {
    dialog.field("container", &InviteDialog::container).field("itemTemplate", &InviteDialog::itemTemplate);
}

void InviteDialog::enabled() {
    Ref<PlatformMobile> host = Tess::SN.as<PlatformMobile>();
    if (!host) return;
    host->getFriendsToInvite([self = Ref(*this)](const List<Asset<FriendRecord>>& friends) {
        if (self) self->onTopDone(friends);
    });
}

void InviteDialog::onTopDone(const List<Asset<FriendRecord>>& friends) {
    items = friends;
    for (const Ref<Object>& row : container->items()) destroy(row);
    for (size_t i = 0; i < std::min(items.size(), FriendsDialog::mostRows); ++i) {
        const Ref<InviteItem> row = copy(itemTemplate, container->object()).get<InviteItem>();
        row->title->setText(std::to_string(i + 1) + ". " + strip(items[i]->name));
        row->uid = items[i]->uid;
        row->mode->setActive(false);
    }
}

}
