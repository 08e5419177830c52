#include "engine/base/Settings.h"
#include "engine/base/WallClock.h"
#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/catalogue/CaseDescObj.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/HomeMenu.h"
#include "game/menus/MainMenu.h"
#include "game/menus/NewShopMenu.h"
#include "game/menus/UIOfferItem.h"
#include "game/platform/IPlatform.h"
#include "game/progress/PackBox.h"
#include "game/progress/TaskDesc.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

#include <set>

// The tiles of offers, gifts and tasks.
namespace tess {

namespace {

std::string dialogOf(const Offer& offer) { return "dialog_offer_" + std::to_string(offer.type); }

void open(std::string_view name) {
    if (Ref<Object> dialog = MainMenu::dialog(name)) dialog->setActive(true);
}

void showStarterPacks(const List<PackInfo>& packs) {
    if (Ref<StarterpackDialog> dialog = Tes2Menu::Find<StarterpackDialog>("dialog_starterpack")) dialog->ShowPaks(packs);
}

}

void HomeMenu::fillOffers() {
    if (!offers || !offerTemplate) return;
    for (const Ref<Object>& tile : offers->items()) {
        if (tile != viral && tile != ADBtn && tile != cases && tile != starterPacks) world().destroy(*tile);
    }
    for (const auto& offer : OfferBox::list()) {
        const bool isSold = Tess::SN->sellsCoins() || !std::dynamic_pointer_cast<const OfferBank>(offer);
        if (isSold && MainMenu::dialog(dialogOf(*offer)))
            copy(offerTemplate, offers->object()).get<UIOfferItem>()->offer = offer;
    }
}

// Adds one pack of each kind.
void HomeMenu::ShowValidPacks() {
    if (!packTemplate || !Tess::GPS || !Tess::SN || !Tess::SN->isPriceReady()) return;
    showedPacks_ = true;
    NotifyUpdate();
    std::set<int> kinds;
    constexpr int starter = -1;
    for (const PackInfo& pack : PackBox::list(true)) {
        const int kind = pack.type == PackInfo::starter ? starter : pack.items[0].Type;
        if (PackBox::hasUseFor(pack) && kinds.insert(kind).second)
            copy(packTemplate, offers->object()).get<UIPackItem>()->info = pack;
    }
}

void HomeMenu::ShowOffer(const std::shared_ptr<const Offer>& offer) {
    Ref<Object> dialog = MainMenu::dialog(dialogOf(*offer));
    if (!dialog) return;
    if (Ref<OfferDialog> shown = dialog->get<OfferDialog>()) shown->offer = offer;
    dialog->setActive(true);
}

void HomeMenu::ShowPack(const PackInfo& pack) {
    if (pack.type == PackInfo::starter) return showStarterPacks({pack});
    Ref<Object> dialog = MainMenu::dialog("dialog_pack");
    if (!dialog) return;
    if (Ref<PackDialog> shown = dialog->get<PackDialog>()) shown->info = pack;
    dialog->setActive(true);
}

void HomeMenu::ShowStarterPack() { showStarterPacks(PackBox::starterPacks()); }

void HomeMenu::ShowTask(const Asset<TaskDesc>& task) {
    Ref<Object> menu = Tes2UI::FindDialogObject("TasksMenu");
    if (!menu) return;
    menu->setActive(true);
    menu->send("Open", Asset<Resource>(task));
}

void HomeMenu::OnUpgradeParams() { open("dialog_upgrade_params"); }
void HomeMenu::OnCasesMenu() { open("dialog_allcases"); }

void HomeMenu::onViral() {
    if (viral_dialog) viral_dialog->setActive(true);
}

// Removes the tiles of packs that the player has bought.
void HomeMenu::NotifyUpdate() {
    if (starterPacks) starterPacks->setActive(showedPacks_ && PackBox::starterPacks().size() > 1);
    for (const Ref<Object>& tile : offers ? offers->items() : std::vector<Ref<Object>>()) tile->send("Validate");
}

void HomeMenu::ItemsCubesUpdate() {
    if (!cases || !Tess::IS) return;
    int count = 0;
    for (const Asset<ItemDescObj>& item : Tess::IS->itemDesc) {
        if (item.as<CaseDescObj>()) count += Tess::GPS->inventarItems[static_cast<size_t>(item->id)];
    }
    cases->setActive(count > 0);
    cases->find("texts/text")->get<Label>()->setText(formatText(Localize::T("amountitem"), count));
}

// Shows the button for videos, at most five times a day.
void HomeMenu::ShowADButton() {
    constexpr int most = 5;
    if (!ADBtn) return;
    const bool isLeft =
        settings().getInt("rv.turn") < most || settings().getText("rv.dayA") != DateTime::utcNow().shortDate();
    ADBtn->setActive(isLeft && MainMenu::dialog("dialog_video_gold") && Tess::SN->showsVideos());
}

void HomeMenu::onVideoAd() {
    constexpr float pause = 30;
    open("dialog_video_gold");
    viralReturns_ = gameTime() + pause;
}

}
