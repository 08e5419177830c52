#include "game/menus/EquipItem.h"

#include "engine/ui/Toggle.h"
#include "game/core/Tess.h"
#include "game/menus/Items3DMenu.h"
#include "game/menus/WeaponItem.h"
#include "game/progress/OfferBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/ui/pictures.h"

namespace tess {

void EquipItem::describe(Describe<EquipItem>& item) {
    item.field("title", &EquipItem::title)
        .field("state", &EquipItem::state)
        .field("tx", &EquipItem::tx)
        .field("coin", &EquipItem::coin)
        .field("damnSprite", &EquipItem::damnSprite)
        .field("isSet", &EquipItem::isSet)
        .field("itemId", &EquipItem::itemId)
        .field("type", &EquipItem::kind)
        .method("OnClick", &EquipItem::click)
        .method("UnlockEvent", &EquipItem::Invalidate);
}

void EquipItem::Invalidate() {
    if (itemId < 0) return;
    title->setText(nameOf(fi()));
    tx->setSprite(coloredPictureOf(fi()));
    if (kind == InventarType::weapons) {
        state->setText(weaponState(itemId));
        coin->setActive(isPriced(itemId));
        damnSprite->setActive(false);
        return;
    }
    const int owned = Tess::GPS->inventarItems[static_cast<size_t>(itemId)], price = OfferBox::price(fi());
    state->setText(owned > 0 ? "x" + std::to_string(owned) : price > 0 ? std::to_string(price) : "");
    coin->setActive(owned <= 0 && price > 0);
    damnSprite->setActive(Tess::IS->itemDesc[static_cast<size_t>(itemId)]->damn);
}

void EquipItem::setSelected(bool is) { get<Toggle>()->setValue(is); }

void EquipItem::click() {
    if (Ref<Items3DMenu> menu = object().getInParents<Items3DMenu>()) menu->onItemSelect(*this);
}

}
