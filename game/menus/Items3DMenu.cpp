#include "game/menus/Items3DMenu.h"

#include "engine/base/format.h"
#include "engine/ui/Button.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/hud/FastInventarPanel.h"
#include "game/menus/WeaponItem.h"
#include "game/menus/cases.h"
#include "game/menus/itemDialogs.h"
#include "game/platform/IPlatform.h"
#include "game/progress/OfferBox.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"
#include "game/ui/pictures.h"

#include <algorithm>

namespace tess {

namespace {

constexpr int itemPages = SlotItem::itemPages, neverShown = 3;    // `neverShown`: the catalogue's page that isn't shown

bool isOwned(const EquipItem& item) {
    if (item.kind == InventarType::weapons) return Tess::GPS->hasWeapon(item.itemId);
    return item.itemId < 0 || Tess::GPS->inventarItems[static_cast<size_t>(item.itemId)] > 0;
}

}

void Items3DMenu::describe(Describe<Items3DMenu>& menu) {
    menu.field("filters", &Items3DMenu::filters)
        .field("title", &Items3DMenu::title)
        .field("about", &Items3DMenu::about)
        .field("amount", &Items3DMenu::amount)
        .field("rangLock", &Items3DMenu::rangLock)
        .field("buyBtn", &Items3DMenu::buyBtn)
        .field("findBtn", &Items3DMenu::findBtn)
        .field("useBtn", &Items3DMenu::useBtn)
        .field("skinsBtn", &Items3DMenu::skinsBtn)
        .field("takeOutBtn", &Items3DMenu::takeOutBtn)
        .method("onFilter", &Items3DMenu::onFilter)
        .method("onBuyClick", &Items3DMenu::onBuyClick)
        .method("onFindClick", &Items3DMenu::onFindClick)
        .method("onUseClick", &Items3DMenu::onUseClick)
        .method("onTakeOutClick", &Items3DMenu::onTakeOutClick)
        .method("onSkinSetup", &Items3DMenu::onSkinSetup)
        .method("HideButtons", &Items3DMenu::HideButtons)
        .method("EditPlace", &Items3DMenu::EditPlace)
        .method("WeaponsUpdate", &Items3DMenu::WeaponsUpdate)
        .method("ItemsCubesUpdate", &Items3DMenu::WeaponsUpdate);
}

void Items3DMenu::enabled() {
    if (!Tess::GPS || !Tess::IS) return;
    room_ = WeaponsRoom::openFor(object());
    Tess::SS->require("Assets3");    // the pack with the models of items
    if (items.empty()) makeItems();
    SelectItems();
    WeaponsUpdate();
}

void Items3DMenu::disabled() {
    if (room_) room_->close();
}

template<class Record>
void Items3DMenu::makeItems(const List<Asset<Record>>& catalogue, InventarType kind) {
    std::vector<const Record*> order;
    for (const Asset<Record>& record : catalogue) order.push_back(&*record);
    std::ranges::sort(order, {}, [](const Record* record) { return std::pair(record->order, record->id); });
    for (const Record* record : order) {
        bool isHidden = false;
        if constexpr (requires { record->Hidden; })
            isHidden = record->Hidden || record->page == neverShown;
        else
            isHidden = record->hidden;
        if (isHidden && (record->caseType == CaseType::none || record->page == neverShown)) continue;
        add({kind, record->id});
    }
}

void Items3DMenu::makeItems() {
    makeItems(Tess::IS->itemDesc, InventarType::items);
    makeItems(Tess::IS->weaponParams, InventarType::weapons);
}

void Items3DMenu::HideButtons(int slotKind, int filter, int itemNum) {
    haveItemNum = itemNum;
    const auto kind = static_cast<SlotKind>(slotKind);
    const bool isForWeapons = kind == SlotKind::MELEE || kind == SlotKind::GUN;
    for (int i = 0; i < std::ssize(filters); ++i) {
        const Ref<Toggle>& toggle = filters[static_cast<size_t>(i)];
        toggle->object().setActive(isForWeapons != (i < itemPages));
        toggle->setValue(i == filter);
    }
    selectedSlot = filter;
    SelectItems();
}

void Items3DMenu::onFilter() {
    const auto pressed = std::ranges::find(filters, Toggle::current);
    if (pressed == filters.end() || !(*pressed)->value()) return;
    selectedSlot = static_cast<int>(pressed - filters.begin());
    SelectItems();
}

void Items3DMenu::SelectItems() {
    Ref<EquipItem> first, there;
    for (const Ref<EquipItem>& item : items) {
        const auto number = static_cast<size_t>(item->itemId);
        const bool isWeapon = item->kind == InventarType::weapons;
        const int filter = isWeapon ? Tess::IS->weaponParams[number]->page + itemPages : Tess::IS->itemDesc[number]->page;
        item->object().setActive(filter == selectedSlot);
        if (filter != selectedSlot) continue;
        if (!first) first = item;
        if (item->itemId == haveItemNum) there = item;
    }
    onItemSelect(there ? there : first);
}

void Items3DMenu::WeaponsUpdate() {
    for (const Ref<EquipItem>& item : items) item->Invalidate();
    onItemSelect(selecteditem);
}

int Items3DMenu::SlotNum(const EquipItem& item) const {
    const bool isWeapon = item.kind == InventarType::weapons;
    if (place_ >= 0 && isWeapon == (place_ < itemPages)) return place_;
    return isWeapon ? selectedSlot - itemPages : selectedSlot + itemPages;
}

void Items3DMenu::onItemSelect(const Ref<EquipItem>& item) {
    if (selecteditem && selecteditem != item) selecteditem->setSelected(false);
    selecteditem = item;
    if (!item) return;
    item->setSelected(true);
    if (room_ && room_->thing() != item->fi()) room_->show(item->fi());
    title->setText(item->title->text());
    about->setText(aboutOf(item->fi()));
    showButtons(*item);
    const FastInventar& there = Tess::IS->fastInventar[static_cast<size_t>(SlotNum(*item))];
    for (const Ref<EquipItem>& other : items) other->isSet->setActive(other->fi() == there);
}

void Items3DMenu::showButtons(const EquipItem& item) {
    const FastInventar thing = item.fi();
    const auto number = static_cast<size_t>(item.itemId);
    const bool isWeapon = item.kind == InventarType::weapons, owned = isOwned(item);
    const bool isInPlace = Tess::IS->fastInventar[static_cast<size_t>(SlotNum(item))] == thing;
    bool canBuy = false, isLocked = false, isInCases = false;
    if (isWeapon) {
        const WeaponParamsObj& weapon = *Tess::IS->weaponParams[number];
        canBuy = isPriced(item.itemId);
        isInCases = !owned && !canBuy && weapon.caseType != CaseType::none;
        isLocked = !owned && !canBuy && isForSale(item.itemId);
        rangLock->setText(formatText(Localize::T("ui_needlvlforgun"), weapon.needLevel, OfferBox::price(thing)));
    } else {
        canBuy = OfferBox::price(thing) > 0;
        isInCases = Tess::IS->itemDesc[number]->itemType == ShopItemType::cases;
        amount->setText(formatText(Localize::T("amountitem"), Tess::GPS->inventarItems[number]));
    }
    rangLock->object().setActive(isLocked);
    amount->object().setActive(!isWeapon && owned);
    buyBtn->setGold(true);
    buyBtn->setValue(OfferBox::price(thing));
    buyBtn->asksFor(wishFor(isWeapon ? "weapon" : "item", item.itemId));
    buyBtn->object().setActive(canBuy);
    findBtn->object().setActive(isInCases && hasCases());
    useBtn->object().setActive(owned && !isInPlace && Tess::IS->isForBattles(thing));
    takeOutBtn->object().setActive(isInPlace);
    skinsBtn->object().setActive(isWeapon && WeaponSkins::Count(item.itemId) > 0);
}

void Items3DMenu::onBuyClick() {
    const FastInventar thing = selecteditem->fi();
    if (!thing.is(InventarType::weapons)) return BuyItemDialog::open(thing.Num);
    if (Tes2Menu::CanPay(OfferBox::price(thing))) WeaponDialog::open(thing.Num);
}

void Items3DMenu::onFindClick() { showCaseOf(selecteditem->fi()); }

void Items3DMenu::onUseClick() {
    haveItemNum = selecteditem->itemId;
    put(selecteditem->fi(), SlotNum(*selecteditem));
    WeaponsUpdate();
}

void Items3DMenu::onTakeOutClick() {
    haveItemNum = -1;
    put(FastInventar::NONE, SlotNum(*selecteditem));
    WeaponsUpdate();
}

void Items3DMenu::onSkinSetup() { Tes2Menu::instance()->OpenTab("wskins_menu"); }

}
