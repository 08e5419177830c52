#include "game/people/clanDialogs.h"

#include "engine/base/format.h"
#include "engine/base/utf8.h"
#include "engine/graphics/TextLayout.h"
#include "game/core/AuxFunc.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/OnlineManager.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

namespace {

constexpr int price = 5000;    // in coins; the server knows the same price

// Completes a link without "https://", and writes that part in small letters.
std::string webLink(const std::string& link) {
    for (const std::string scheme : {"http://", "https://"}) {
        if (upperCase(link.substr(0, scheme.size())) == upperCase(scheme)) return scheme + link.substr(scheme.size());
    }
    return link.empty() ? "" : "https://" + link;
}

// Removes the blank that the keyboards of phones add behind each word.
std::string typed(const Ref<TextInput>& input) { return std::string(StringExtensions::Trimmed(input->value())); }

}

void ClanDialog::describe(Describe<ClanDialog>& dialog) {
    dialog.field("title", &ClanDialog::title)
        .field("shortName", &ClanDialog::shortName)
        .field("home", &ClanDialog::home)
        .field("wins", &ClanDialog::wins)
        .field("loses", &ClanDialog::loses)
        .field("prc", &ClanDialog::prc)
        .field("btn", &ClanDialog::btn)
        .field("warBtn", &ClanDialog::warBtn)
        .field("blocked", &ClanDialog::blocked)
        .method("onJoin", &ClanDialog::onJoin)
        .method("onHomeClick", &ClanDialog::onHomeClick)
        .method("onWarBtn", &ClanDialog::onWarBtn);
}

void ClanDialog::setInfo(const ClanInfo& clan) {
    _info = clan;
    title->setText(strip(clan.name));
    shortName->setText(strip(clan.shortName));
    home->setText(strip(clan.home));
    home->object().parent()->setActive(!clan.home.empty());
    wins->setText(std::to_string(clan.wins));
    loses->setText(std::to_string(clan.loses));
    const float ratio = clan.loses >= 1 ? static_cast<float>(clan.wins) / static_cast<float>(clan.loses) : 0;
    prc->setText(formatNumber(ratio, "0.00"));
    prc->object().parent()->setActive(clan.loses >= 1);
}

void ClanDialog::Show(int applications, bool hasApplied, bool canJoin) {
    const std::optional<ClanInfo>& own = Tess::GPS->clan;
    const bool isOwn = own && own->id == _info.id;
    const bool canFight = own && own->isOwnedByCurrentPlayer() && !isOwn && !canJoin;
    btn->object().setActive(canJoin);
    warBtn->object().setActive(canFight);
    const int leastLevel = Tess::GPS->playerLevelToJoinClan + 2;    // players count levels from 1
    blocked->setText(own          ? Localize::ui_ihaveclan
                     : hasApplied ? Localize::ui_orderyes
                     : applications >= Tess::GPS->clanOrderLimit
                         ? Localize::ui_orderlimit
                         : formatText(Localize::T("Clans take players from level {0} on"), leastLevel));
    blocked->object().setActive(!isOwn && !canFight && !canJoin);
}

void ClanDialog::onJoin() {
    if (owner) owner->join(_info.id);
    object().setActive(false);
}

void ClanDialog::onHomeClick() {
    if (!_info.home.empty()) Tess::SN->openURL(webLink(_info.home));
}

void ClanDialog::onWarBtn() {
    if (Ref<ClanWarDialog> dialog = Tes2UI::FindDialog<ClanWarDialog>("dialog_clanwar"))
        dialog->Open(Tess::GPS->clan->id, _info.id);
}

void MyClanDialog::describe(Describe<MyClanDialog>& dialog) {
    dialog.field("title", &MyClanDialog::title)
        .field("shortName", &MyClanDialog::shortName)
        .field("home", &MyClanDialog::home)
        .field("create", &MyClanDialog::create)
        .field("save", &MyClanDialog::save)
        .method("onJoin", &MyClanDialog::onJoin);
}

void MyClanDialog::edit(ClansMyTab& tab, const std::optional<ClanInfo>& clan) {
    showWaiting(false);
    owner = tab;
    _info = clan;
    create->object().setActive(!clan);
    create->object().getBelow<Label>()->setText(formatText(Localize::createForX, inThousands(price)));
    save->object().setActive(clan.has_value());
    title->setValue(clan ? clan->name : "");
    shortName->setValue(clan ? clan->shortName : "");
    home->setValue(clan ? clan->home : "");
}

void MyClanDialog::onJoin() {
    constexpr size_t shortest = 3;
    const std::string name = typed(title), tag = typed(shortName), page = typed(home);
    if (characterCount(name) < shortest || characterCount(tag) < shortest)
        return Tes2UI::MessageBox(Localize::ui_inputnametag);
    const bool isSameTag = _info && upperCase(_info->shortName) == upperCase(tag);
    if (!isSameTag && !Clans::checkShortName(tag)) return Tes2UI::MessageBox(Localize::ui_tagbusy);
    if (!Tess::SN->checkGroupLink(page)) return Tes2UI::MessageBox(Localize::clan_url_default);
    if (!_info && !Tes2Menu::CanPay(price)) return;
    ClanInfo clan;
    clan.name = name;
    clan.shortName = tag;
    clan.home = webLink(page);
    // The dialog keeps the typed texts until the server agrees.
    auto answered = [self = Ref(*this)](const std::string& refusal) {
        if (self) self->showWaiting(false);
        if (!refusal.empty())
            Tes2UI::MessageBox(refusal);
        else if (self)
            self->object().setActive(false);
    };
    showWaiting(true);
    if (_info) {
        clan.id = _info->id;
        owner->updateClan(clan, answered);
    } else {
        owner->createClan(clan, answered);
    }
}

void MyClanDialog::showWaiting(bool waits) {
    for (const Ref<Button>& button : {create, save}) button->setEnabled(!waits);
}

void ClanWarDialog::describe(Describe<ClanWarDialog>& dialog) {
    dialog.field("map", &ClanWarDialog::map).method("onBtn", &ClanWarDialog::onBtn);
}

void ClanWarDialog::Open(int ownClan, int otherClan) {
    p1 = ownClan;
    p2 = otherClan;
    object().setActive(true);
    List<std::string> names;
    _mapsIndex.clear();
    for (const BuiltInMap* known : Tess::OH->mapTable.supporting(GameType::clanwar)) {
        _mapsIndex.push_back(known->Id);
        names.push_back(Localize::buildinMapName[static_cast<int>(known->Id)]);
    }
    map->setItems(names);
}

void ClanWarDialog::onBtn() {
    if (_mapsIndex.empty()) return;
    RoomsInfo wanted;
    wanted.gameType = static_cast<uint16_t>(GameType::clanwar);
    wanted.roomMapNumber = _mapsIndex[map->chosen()];
    OnlineManager::instance()->PlayClanWar(wanted, p1, p2);
}

}
