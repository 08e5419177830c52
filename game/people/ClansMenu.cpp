#include "game/people/ClansMenu.h"

#include "engine/base/Json.h"
#include "engine/base/format.h"
#include "engine/base/utf8.h"
#include "engine/graphics/TextLayout.h"
#include "engine/scene/World.h"
#include "engine/ui/ScrollBar.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/NewServerDialog.h"
#include "game/net/OnlineManager.h"
#include "game/people/clanAnswers.h"
#include "game/people/clanDialogs.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/Tes2UI.h"

#include <algorithm>

namespace tess {

namespace {

std::string nameOf(const ClanInfo& clan) { return strip(clan.name) + " [" + strip(clan.shortName) + ']'; }

void tellRefusal(const std::string& refusal) {
    if (!refusal.empty()) Tes2UI::MessageBox(refusal);
}

}

void ClansMenu::describe(Describe<ClansMenu>& menu) {
    menu.field("clanwar", &ClansMenu::clanwar)
        .field("filters", &ClansMenu::filters)
        .field("tabs", &ClansMenu::tabs)
        .method("onFilter", &ClansMenu::onFilter);
}

void ClansMenu::created() {
    for (const Ref<Toggle>& filter : filters) filter->onChange.addOnce(Delegate(*this, "onFilter"));
}

void ClansMenu::enabled() { OnlineManager::instance()->Connect(); }    // the room list shows a war of the player's clan

// The player can join or leave a clan while the page is open.
void ClansMenu::update() {
    const std::optional<ClanInfo>& own = Tess::GPS->clan;
    clanwar->setActive(own && (own->isOwnedByCurrentPlayer() || OnlineManager::instance()->isAtWar(own->id)));
}

void ClansMenu::onFilter() {
    const auto chosen = std::ranges::find(filters, Toggle::current);
    if (chosen == filters.end() || !(*chosen)->value()) return;
    for (size_t i = 0; i < tabs.size(); ++i) tabs[i]->setActive(filters.begin() + static_cast<ptrdiff_t>(i) == chosen);
}

void ClanNews::describe(Describe<ClanNews>& news) { news.field("mark", &ClanNews::mark); }
void ClanNews::update() { mark->setActive(askingPlayers() > 0); }

void ClanItem::describe(Describe<ClanItem>& item) {
    item.field("title", &ClanItem::title)
        .field("nnplayers", &ClanItem::nnplayers)
        .field("prc", &ClanItem::prc)
        .field("mode", &ClanItem::mode)
        .method("onItemClick", &ClanItem::onItemClick);
}

void ClanItem::onItemClick() { object().getInParents<ClansListTab>()->onItemClick(*this); }

void ClansListTab::describe(Describe<ClansListTab>& tab) {
    tab.field("container", &ClansListTab::container)
        .field("daytoggle", &ClansListTab::daytoggle)
        .field("emptyLabel", &ClansListTab::emptyLabel)
        .field("itemTemplate", &ClansListTab::itemTemplate)
        .method("onDayToggle", &ClansListTab::onDayToggle)
        .method("onFind", &ClansListTab::onFind)
        .method("onScroll", &ClansListTab::onScroll);
}

void ClansListTab::enabled() { load(requests::listClans(daycount[daytoggle->state])); }
void ClansListTab::onDayToggle() { load(requests::listClans(daycount[daytoggle->state])); }

void ClansListTab::onFind() {
    Ref<FindDialog> dialog = Tes2UI::FindDialog<FindDialog>("dialog_find");
    if (!dialog) return;
    dialog->Open(
        Localize::findClan,
        [self = Ref(*this)] {
            if (self) self->load(requests::searchClans(FindDialog::instance->input->value()));
        },
        Validation::none);
}

void ClansListTab::load(ServerRequest request) {
    Tess::SS->Request(std::move(request), {*Tess::GPS, [self = Ref(*this)](const std::string& text) {
                                               const Json answer = Json::parse(text);
                                               List<ClanInfo> clans = Clans::parse(answer["items"]);
                                               std::map<int, bool> applied = Clans::parseXRef(answer["xref"]);
                                               takeOwnClan(answer);
                                               if (!self) return;
                                               self->items = std::move(clans);
                                               self->xref = std::move(applied);
                                               self->container->get<ScrollView>()->reset();
                                               self->rebuild();
                                           }});
}

void ClansListTab::update() {
    if (!valid) rebuild();
}

void ClansListTab::rebuild() {
    valid = true;
    emptyLabel->object().setActive(items.empty());
    std::map<int, Ref<ClanItem>> former = std::exchange(_hash, {});
    for (size_t i = 0; i < std::min(visibleLimit, items.size()); ++i) {
        const ClanInfo& clan = items[i];
        Ref<ClanItem>& row = _hash[clan.id];
        if (const auto known = former.extract(clan.id)) row = known.mapped();
        if (!row) row = copy(itemTemplate, container->object()).get<ClanItem>();
        const float ratio =
            clan.loses >= 1 ? static_cast<float>(clan.wins) / static_cast<float>(clan.loses) : clan.wins >= 1;
        row->id = clan.id;
        row->info = clan;
        row->title->setText(
            formatText("{0}. {1} [{2}]", static_cast<int>(i + 1), strip(clan.name), upperCase(strip(clan.shortName))));
        row->prc->setText(formatNumber(ratio, "0.00"));
        row->nnplayers->setText(std::to_string(clan.players));
        row->object().setName(formatNumber(static_cast<int>(i + 1), "D6"));
    }
    for (const auto& [clan, row] : former) {
        if (row) destroy(row->owner());
    }
}

void ClansListTab::onScroll() {
    const bool isAtEnd = container->get<ScrollView>()->barY->value() >= 1;
    if (!valid || !isAtEnd || visibleLimit >= items.size()) return;
    visibleLimit += moreRows;
    valid = false;
}

void ClansListTab::onItemClick(const ClanItem& row) {
    Ref<ClanDialog> card = Tes2UI::FindAndOpenDialog<ClanDialog>("dialog_clan");
    if (!card) return;
    const GameParamsScript& profile = *Tess::GPS;
    const int orders = static_cast<int>(xref.size());
    const bool hasApplied = xref.contains(row.id);
    const bool mayJoin = !profile.clan && profile.playerLevelToJoinClan < profile.playerLevel &&
                         orders < profile.clanOrderLimit && !hasApplied;
    card->owner = *this;
    card->setInfo(row.info);
    card->Show(orders, hasApplied, mayJoin);
}

void ClansListTab::join(int clan) {
    Tess::SS->Request(requests::applyToClan(clan),
                      {*Tess::GPS, [self = Ref(*this), clan](const std::string& answer) {
                           const std::string refusal = refusalIn(Json::parse(answer));
                           if (refusal.empty())
                               SystemMessages::tellInMenu(Localize::ui_orderyes);
                           else
                               Tes2UI::MessageBox(refusal);
                           if (!self) return;
                           if (refusal.empty())
                               self->xref[clan] = true;
                           else
                               self->onDayToggle();    // loads the list again, because it is out of date
                       }});
}

void MemberItem::describe(Describe<MemberItem>& item) {
    item.field("yes", &MemberItem::yes)
        .field("no", &MemberItem::no)
        .field("title", &MemberItem::title)
        .field("id", &MemberItem::id)
        .field("prc", &MemberItem::prc)
        .method("OnClickItem", &MemberItem::OnClickItem)
        .method("OnClickYes", &MemberItem::OnClickYes)
        .method("OnClickNo", &MemberItem::OnClickNo);
}

void MemberItem::OnClickItem() { object().getInParents<ClansMyTab>()->onMember(info); }
void MemberItem::OnClickYes() { object().getInParents<ClansMyTab>()->decide(*this, true); }
void MemberItem::OnClickNo() { object().getInParents<ClansMyTab>()->decide(*this, false); }

void ClansMyTab::describe(Describe<ClansMyTab>& tab) {
    tab.field("clanname", &ClansMyTab::clanname)
        .field("addslot", &ClansMyTab::addslot)
        .field("leave", &ClansMyTab::leave)
        .field("myclan", &ClansMyTab::myclan)
        .field("editclan", &ClansMyTab::editclan)
        .field("invmode", &ClansMyTab::invmode)
        .field("addbtn", &ClansMyTab::addbtn)
        .field("container", &ClansMyTab::container)
        .field("emptyLabel", &ClansMyTab::emptyLabel)
        .field("itemTemplate", &ClansMyTab::itemTemplate)
        .method("onBuySlot", &ClansMyTab::onBuySlot)
        .method("onEdit", &ClansMyTab::onEdit)
        .method("onStats", &ClansMyTab::onStats)
        .method("onDelete", &ClansMyTab::onDelete)
        .method("onLeaveClick", &ClansMyTab::onLeaveClick)
        .method("onInviteTogle", &ClansMyTab::onInviteTogle)
        .method("onOpenWar", &ClansMyTab::onOpenWar)
        .method("BuyNewMapDone", &ClansMyTab::BuyNewMapDone);
}

void ClansMyTab::enabled() {
    container->get<ScrollView>()->reset();
    LoadAndShow();
}

void ClansMyTab::LoadAndShow() {
    draw();
    Tess::SS->Request(requests::tellOwnClan(), {*this, &ClansMyTab::onLoaded});
}

void ClansMyTab::onLoaded(const std::string& text) {
    const Json answer = Json::parse(text);
    List<ClanMember> joined, asking;
    if (answer.has("info")) {
        joined = Clans::parseMembers(answer["members"]);
        asking = Clans::parseMembers(answer["items"]);
    }
    takeOwnClan(answer);
    members = std::move(joined);
    votes = std::move(asking);
    setAskingPlayers(Tess::GPS->clan && Tess::GPS->clan->isOwnedByCurrentPlayer() ? static_cast<int>(votes.size()) : 0);
    shownClan_ = Tess::GPS->clan ? Tess::GPS->clan->id : 0;
    draw();
}

// New players may have asked to join since the page was opened.
void ClansMyTab::onInviteTogle() {
    container->get<ScrollView>()->reset();
    LoadAndShow();
}

void ClansMyTab::draw() {
    if (!Tess::GPS) return;
    const std::optional<ClanInfo>& own = Tess::GPS->clan;
    const bool leads = own && own->isOwnedByCurrentPlayer();
    addslot->setActive(!own);
    myclan->setActive(own.has_value());
    leave->setActive(own.has_value());
    editclan->setActive(leads);
    invmode->object().setActive(leads);
    addbtn->object().setActive(Tess::GPS->playerLevel >= Tess::GPS->playerLevelToCreateClan);
    clanname->setText(own ? nameOf(*own) : "");
    for (const auto& [account, row] : _hash) row->object().setActive(false);
    if (!own) return;

    const bool isKnown = shownClan_ == own->id, showsVotes = leads && invmode->value();
    items = !isKnown ? List<ClanMember>() : showsVotes ? votes : members;
    emptyLabel->object().setActive(isKnown && showsVotes && items.empty());
    for (size_t i = 0; i < items.size(); ++i) {
        const ClanMember& member = items[i];
        Ref<MemberItem>& row = _hash[member.id];
        if (!row) row = copy(itemTemplate, container->object()).get<MemberItem>();
        const bool isOther = member.id != Tess::SS->serverId();
        row->info = member;
        row->title->setText(strip(member.name));
        row->id->setText(formatText(Localize::T("id {0}"), formatNumber(member.id, "X")));
        row->prc->setText(formatNumber(member.prc, "0.00"));
        row->no->object().setActive(isOther);
        row->no->object().parent()->setActive(leads);    // keeps the place of the button in the owner's own row
        row->yes->object().setActive(isOther && leads && member.type != ClanMember::joined);
        row->object().setName(formatNumber(static_cast<int>(i), "D6"));
        row->object().setActive(true);
    }
}

void ClansMyTab::onBuySlot() {
    if (Ref<MyClanDialog> dialog = Tes2UI::FindAndOpenDialog<MyClanDialog>("dialog_myclan")) dialog->edit(*this, {});
}

void ClansMyTab::onEdit() {
    if (Ref<MyClanDialog> dialog = Tes2UI::FindAndOpenDialog<MyClanDialog>("dialog_myclan"))
        dialog->edit(*this, Tess::GPS->clan);
}

void ClansMyTab::onStats() {
    if (!Tess::GPS->clan) return;
    Ref<ClanDialog> card = Tes2UI::FindAndOpenDialog<ClanDialog>("dialog_clan");
    if (!card) return;
    card->owner = nullptr;
    card->setInfo(*Tess::GPS->clan);
    card->Show(0, false, false);
}

void ClansMyTab::change(ServerRequest request, Answered answered) {
    const int clan = Tess::GPS->clan ? Tess::GPS->clan->id : 0;
    auto take = [self = Ref(*this), clan, answered = std::move(answered)](const std::string& answer) {
        Clans::forget(clan);    // its old tag may be free now
        answered(refusalIn(Json::parse(answer)));
        if (self) self->LoadAndShow();
    };
    Tess::SS->Request(std::move(request), {*Tess::GPS, std::move(take)});
}

void ClansMyTab::createClan(const ClanInfo& clan, Answered answered) {
    change(requests::foundClan(clan.name, clan.shortName, clan.home), [answered](const std::string& refusal) {
        answered(refusal);
        Tess::SS->GetPlayerMoney(answerTo(Tess::OH->owner(), "GetPlayerMoneyDone"));
    });
}

void ClansMyTab::updateClan(const ClanInfo& clan, Answered answered) {
    change(requests::changeClan(clan.name, clan.shortName, clan.id, clan.home), std::move(answered));
}

void ClansMyTab::onMember(const ClanMember& member) { Tess::SN->gotoUserByUID(member.uid); }

void ClansMyTab::decide(MemberItem& row, bool accepts) {
    if (accepts || row.info.type != ClanMember::joined) return sendDecision(row.info, accepts);
    Tes2UI::MessageBox(formatText(Localize::T("Put {0} out of your clan?"), strip(row.info.name)),
                       [self = Ref(*this), member = row.info] {
                           if (self) self->sendDecision(member, false);
                       });
}

void ClansMyTab::sendDecision(const ClanMember& member, bool accepts) {
    if (const Ref<MemberItem> row = _hash[member.id]) {
        row->yes->object().setActive(false);
        row->no->object().setActive(false);
    }
    change(requests::decideOnMember(member.id, accepts ? 1 : 2), tellRefusal);
}

void ClansMyTab::onLeaveClick() {
    if (!Tess::GPS->clan) return;
    const bool isLast = members.size() == 1;    // a clan without members is deleted
    Tes2UI::MessageBox(isLast ? Localize::ys_delete : Localize::T("Leave your clan?"),
                       [self = Ref(*this), clan = Tess::GPS->clan->id] {
                           if (self) self->change(requests::leaveClan(clan), tellRefusal);
                       });
}

void ClansMyTab::onDelete() {
    if (!Tess::GPS->clan) return;
    Tes2UI::MessageBox(Localize::ys_delete, [self = Ref(*this), clan = Tess::GPS->clan->id] {
        if (self) self->change(requests::deleteClan(clan), tellRefusal);
    });
}

void ClansMyTab::onOpenWar() {
    RoomsInfo wanted;
    wanted.gameType = static_cast<uint16_t>(GameType::clanwar);
    wanted.roomMapNumber = OnlineManager::any;
    if (Tess::GPS->clan) OnlineManager::instance()->PlayClanWar(wanted, Tess::GPS->clan->id, 0);
}

}
