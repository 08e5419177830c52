#include "game/menus/EquipItem.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/menus/VIPMenu.h"
#include "game/menus/WeaponItem.h"
#include "game/progress/OfferBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/pictures.h"

namespace tess {

void EquipItem::describe(Describe<EquipItem>& item) {
    item.field("damnSprite", &EquipItem::damnSprite)
        .field("isSet", &EquipItem::isSet)
        .field("itemId", &EquipItem::itemId)
        .field("type", &EquipItem::kind);
}

void EquipItem::Invalidate() {
    if (itemId < 0) return;
    const auto number = static_cast<size_t>(itemId);
    auto tell = [this](const std::string& about, bool isPrice) {
        show(nameOf(fi()), coloredPictureOf(fi()), about, isPrice);
    };
    damnSprite->setActive(kind == InventarType::items && Tess::IS->itemDesc[number]->damn);
    if (kind == InventarType::weapons) return tell(weaponState(itemId), isPriced(itemId));
    if (kind == InventarType::spec)
        return tell(VIPMenu::ExpriteTime(static_cast<float>(Tess::GPS->inventarSpecItems[number])), false);
    const int owned = Tess::GPS->inventarItems[number], price = OfferBox::price(fi());
    tell(owned > 0 ? "x" + std::to_string(owned) : price > 0 ? inThousands(price) : "", owned <= 0 && price > 0);
}

void EquipItem::click() {
    if (Ref<EquipList> page = object().getInParents<EquipList>()) page->onItemSelect(*this);
}

void EquipList::describe(Describe<EquipList>& list) {
    list.field("container", &EquipList::container).field("itemTemplate", &EquipList::itemTemplate);
}

void EquipList::add(const FastInventar& thing) {
    Ref<EquipItem> item = copy(itemTemplate, container->object()).get<EquipItem>();
    item->object().setName(pictureOf(thing).text());
    item->itemId = thing.Num;
    item->kind = static_cast<InventarType>(thing.Type);
    items.push_back(item);
}

void EquipList::put(const FastInventar& thing, int place) {
    List<FastInventar>& slots = Tess::IS->fastInventar;
    if (thing.Type >= 0) std::ranges::replace(slots, thing, FastInventar::NONE);
    slots[static_cast<size_t>(place)] = thing;
    Tess::SS->SaveFastInventory(slots);
}

}
