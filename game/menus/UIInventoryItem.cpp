#include "game/menus/UIInventoryItem.h"

#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/ShopMenu.h"
#include "game/menus/VIPMenu.h"
#include "game/menus/cases.h"
#include "game/platform/IPlatform.h"
#include "game/progress/OfferBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/pictures.h"

namespace tess {

void UIInventoryItem::describe(Describe<UIInventoryItem>& item) {
    item.field("title", &UIInventoryItem::title)
        .field("about", &UIInventoryItem::about)
        .field("cnt", &UIInventoryItem::cnt)
        .field("damage", &UIInventoryItem::damage)
        .field("term", &UIInventoryItem::term)
        .field("tx", &UIInventoryItem::tx)
        .field("rangLock", &UIInventoryItem::rangLock)
        .field("btn", &UIInventoryItem::btn)
        .field("openBtn", &UIInventoryItem::openBtn)
        .field("videos", &UIInventoryItem::videos)
        .field("checkmark", &UIInventoryItem::checkmark)
        .field("fi", &UIInventoryItem::fi)
        .method("OnBuyClick", &UIInventoryItem::OnBuyClick)
        .method("UnlockEvent", &UIInventoryItem::Invalidate)
        .method("ItemsCubesUpdate", &UIInventoryItem::Invalidate);
}

void UIInventoryItem::Invalidate() {
    if (fi.Type < 0 || !Tess::GPS || !Tess::IS) return;
    const auto number = static_cast<size_t>(fi.Num);
    title->setText(nameOf(fi));
    about->setText(aboutOf(fi));
    tx->setSprite(pictureOf(fi));
    if (rangLock) rangLock->setActive(!Tess::IS->canBuy(fi));
    if (fi.is(InventarType::spec)) {
        const bool isRented = Tess::GPS->hasSpecial(fi.Num);
        cnt->setText("");
        term->setText(isRented ? VIPMenu::ExpriteTime(static_cast<float>(Tess::GPS->inventarSpecItems[number])) : "");
        damage->setText("");
        btn->setGold(true);
        btn->asksFor(wishFor("rent", fi.Num));
        btn->setText(formatText(Localize::T("from {0}"), Tess::GPS->specItemsPrice1[number][0]));
        return showPrice(!isRented, isRented);
    }
    const ItemDescObj& item = *Tess::IS->itemDesc[number];
    const PriceValue price = Tess::GPS->inventarItemPrice1[number];
    const int owned = Tess::GPS->inventarItems[number];
    cnt->setText(owned > 0 ? std::to_string(owned) : "");
    damage->setText(item.values.empty() ? "" : std::to_string(item.values[0]));
    btn->setGold(!price.isGold());
    btn->asksFor(wishFor("item", fi.Num));
    btn->setFi(fi);
    btn->setValue(OfferBox::price(fi));
    const bool isCase = item.itemType == ShopItemType::cases;
    showPrice(price > 0 && !(isCase && owned > 0 && openBtn && hasCases()), isCase && owned > 0);
}

void UIInventoryItem::update() {
    if (fi.is(InventarType::spec)) Invalidate();    // the remaining time of the rent changes
}

void UIInventoryItem::showPrice(bool isForSale, bool isOwned) {
    if (videos) videos->setActive(!isForSale && !isOwned && Tess::SN->showsVideos());
    if (btn) btn->object().setActive(isForSale);
    if (openBtn) openBtn->object().setActive(!isForSale && isOwned && !fi.is(InventarType::spec) && hasCases());
}

void SpecItem::describe(Describe<SpecItem>& item) { item.method("OnClick", &SpecItem::click); }

void SpecItem::OnBuyClick() {
    if (Ref<ShopMenu> shop = object().getInParents<ShopMenu>()) shop->onBuyTess(fi);
}

void SpecItem::click() {
    Ref<ShopMenu> shop = object().getInParents<ShopMenu>();
    if (!shop) return;
    shop->onSelectItem(*this);
    const bool opens = openBtn && openBtn->object().isActive(), sells = btn && btn->object().isActive();
    if (opens || sells) shop->onSelectTess(fi.Num);
}

}
