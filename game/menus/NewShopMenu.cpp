#include "game/menus/NewShopMenu.h"

#include "engine/base/Settings.h"
#include "engine/scene/World.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/OpenChestDialog.h"
#include "game/platform/IPlatform.h"
#include "game/progress/PackBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/SecondsTimer.h"
#include "game/ui/Tes2Menu.h"
#include "game/ui/pictures.h"

#include <algorithm>

namespace tess {

namespace {

void add(const Asset<Template>& panel, const PackInfo& pack, const Grid& list) {
    Object& shown = copy(panel, list.object());
    shown.setName("pack" + std::to_string(pack.id));
    Ref<PackView> view = shown.get<PackView>();
    view->info = pack;
    view->PackInit();
}

int owned(const FastInventar& item) { return Tess::GPS->inventarItems[static_cast<size_t>(item.Num)]; }

}

// Chests

void ChestItem::describe(Describe<ChestItem>& chest) {
    chest.field("openChest", &ChestItem::openChest)
        .field("edge", &ChestItem::edge)
        .method("OpenChest", &ChestItem::OpenChest)
        .method("ItemsCubesUpdate", &ChestItem::ChangeStay);
}

void ChestItem::ChangeStay() {
    Invalidate();
    if (const auto chest = Tess::IS->itemDesc[static_cast<size_t>(fi.Num)].as<ChestParamsObj>())
        edge->setColor(Tess::IS->rarityColorCards[static_cast<size_t>(chest->rarity)]);
    const bool canOpen = owned(fi) > 0;
    object().setActive(canOpen || Tess::SN->sellsPacks());
    btn->object().setActive(!canOpen);
    openChest->setActive(canOpen);
}

void ChestItem::OnBuyClick() { ConfirmBuyDialog::open(fi); }
void ChestItem::OpenChest() { OpenChestDialog::openOwned(fi.Num); }

void ConfirmBuyDialog::describe(Describe<ConfirmBuyDialog>& dialog) {
    dialog.field("icoChest", &ConfirmBuyDialog::icoChest)
        .field("nameLabel", &ConfirmBuyDialog::nameLabel)
        .field("infoLabel", &ConfirmBuyDialog::infoLabel)
        .field("btnPay", &ConfirmBuyDialog::btnPay)
        .method("OnBuyChest", &ConfirmBuyDialog::OnBuyChest);
}

void ConfirmBuyDialog::open(const FastInventar& thing) {
    Ref<ConfirmBuyDialog> dialog = Tes2Menu::Find<ConfirmBuyDialog>("dialog_buy_chest");
    if (!dialog) return;
    dialog->SetInfo(thing);
    dialog->object().setActive(true);
}

void ConfirmBuyDialog::SetInfo(const FastInventar& thing) {
    fi_ = thing;
    icoChest->setSprite(pictureOf(thing));
    nameLabel->setText(nameOf(thing));
    infoLabel->setText(aboutOf(thing));
    btnPay->setGold(false);
    btnPay->setFi(thing);
}

void ConfirmBuyDialog::OnBuyChest() {
    if (owned(fi_) == 0) Tess::SN->BuyPack(PackBox::FindPackOfItem(fi_));
}

void ConfirmBuyDialog::update() {
    if (owned(fi_) > 0) get<ModalChild>()->CloseOk();    // the menu opens new chests by itself
}

// Packs

void StarterPackShop::describe(Describe<StarterPackShop>& pack) { pack.field("lostTime", &StarterPackShop::lostTime); }

void StarterPackShop::update() {
    const double left = PackBox::starterEnd().secondsSince(DateTime::localNow());
    if (left > 0) lostTime->setText(countdown(left));
}

void StarterpackDialog::describe(Describe<StarterpackDialog>& dialog) {
    dialog.field("container", &StarterpackDialog::container).field("packTemplate", &StarterpackDialog::packTemplate);
}

void StarterpackDialog::ShowPaks(const List<PackInfo>& packs) {
    for (const Ref<Object>& shown : container->items()) destroy(shown);
    for (const PackInfo& pack : packs) add(packTemplate, pack, *container);
    object().setActive(true);
}

void CharacterShop::describe(Describe<CharacterShop>& pack) {
    pack.field("ico", &CharacterShop::ico)
        .field("labelName", &CharacterShop::labelName)
        .field("about", &CharacterShop::about);
}

void CharacterShop::PackInit() {
    if (info.items.empty() || !Tess::SN) return;
    ico->setSprite(pictureOf(info.items[0]));
    labelName->setText(nameOf(info.items[0]));
    about->setText(titleOf(info));
    price->setText(Tess::SN->MoneyNameForPack(info).value_or("?"));
}

// Page

void NewShopMenu::describe(Describe<NewShopMenu>& shop) {
    shop.field("chests", &NewShopMenu::chests)
        .field("container", &NewShopMenu::container)
        .field("noSale", &NewShopMenu::noSale)
        .field("chestTemplate", &NewShopMenu::chestTemplate)
        .field("starterTemplate", &NewShopMenu::starterTemplate)
        .field("characterTemplate", &NewShopMenu::characterTemplate)
        .method("WasBought", &NewShopMenu::WasBought)
        .method("PricesReady", &NewShopMenu::WasBought);
}

void NewShopMenu::enabled() {
    if (!Tess::GPS || !Tess::IS) return;
    if (Tes2Menu::instance()->head->takeNews(HeadPanel::shopNews)) Tess::SS->SendStat("Open shop");
    settings().set(HeadPanel::shopOpenedOn, Tess::GPS->dayNum);
    WasBought();    // prices may have come meanwhile
    if (!chestItems.empty()) return;
    for (const Asset<ItemDescObj>& item : Tess::IS->itemDesc) {
        const FastInventar thing(InventarType::items, item->id);
        if (!item.as<ChestParamsObj>() || PackBox::FindPackOfItem(thing).id == 0) continue;
        Ref<ChestItem> chest = copy(chestTemplate, chests->object()).get<ChestItem>();
        chest->object().setName(item->name());
        chest->fi = thing;
        chestItems.push_back(chest);
    }
}

void NewShopMenu::WasBought() {
    for (const Ref<ChestItem>& chest : chestItems) chest->ChangeStay();
    ShowPack();
}

void NewShopMenu::ShowPack() {
    for (const Ref<Object>& pack : container->items()) {
        pack->setActive(false);
        destroy(pack);
    }
    const List<PackInfo> packs = PackBox::list(true);
    for (const PackInfo& pack : packs) {
        const FastInventar& first = pack.items[0];
        if (pack.type == PackInfo::starter)
            add(starterTemplate, pack, *container);
        else if (first.is(InventarType::character) || (first.is(InventarType::characterSkin) && PackBox::hasUseFor(pack)))
            add(characterTemplate, pack, *container);
    }
    noSale->setActive(container->items().empty() && Tess::SN->sellsPacks());
}

}
