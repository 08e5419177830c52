#include "game/menus/WeaponsMenu.h"

#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/cases.h"
#include "game/menus/itemDialogs.h"
#include "game/platform/IPlatform.h"
#include "game/progress/OfferBox.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/Tes2Menu.h"

#include <algorithm>

namespace tess {

void WeaponsMenu::describe(Describe<WeaponsMenu>& menu) {
    menu.field("container", &WeaponsMenu::container)
        .field("itemTemplate", &WeaponsMenu::itemTemplate)
        .field("info", &WeaponsMenu::info)
        .field("filters", &WeaponsMenu::filters)
        .field("slots", &WeaponsMenu::slots)
        .method("onFilter", &WeaponsMenu::onFilter)
        .method("onBuyClick", &WeaponsMenu::onBuyClick)
        .method("onFindClick", &WeaponsMenu::onFindClick)
        .method("onUseClick", &WeaponsMenu::onUseClick)
        .method("WeaponsUpdate", &WeaponsMenu::WeaponsUpdate);
}

void WeaponsMenu::enabled() {
    if (!Tess::GPS || !Tess::IS) return;
    if (items.empty()) makeItems();
    room_ = WeaponsRoom::openFor(object());
    if (!selecteditem) {
        const int first = firstGroup();
        filters[static_cast<size_t>(first)]->setValue(true);
        SelectItems(first);
    }
    WeaponsUpdate();
}

void WeaponsMenu::disabled() {
    if (slots) slots->stop();
    if (room_) room_->close();
}

// The first group with a weapon that the player owns or can buy, better groups first.
int WeaponsMenu::firstGroup() const {
    for (WeaponGroup group : {WeaponGroup::assault, WeaponGroup::shotgun}) {
        for (const Ref<WeaponItem>& item : items) {
            const bool isThere = Tess::IS->weaponParams[static_cast<size_t>(item->weaponId)]->weaponGroup == group;
            if (isThere && (isPriced(item->weaponId) || Tess::GPS->hasWeapon(item->weaponId)))
                return static_cast<int>(group);
        }
    }
    return static_cast<int>(WeaponGroup::pistol);
}

void WeaponsMenu::makeItems() {
    const auto& weapons = Tess::IS->weaponParams;
    const int count = static_cast<int>(weapons.size());
    std::vector<std::pair<int, int>> order;    // weapons without a fixed place come first
    for (int i = 0; i < count; ++i) {
        const int place = weapons[static_cast<size_t>(i)]->order;
        order.emplace_back(place != 0 ? place + count : i, i);
    }
    std::ranges::sort(order);
    for (const auto& [place, weapon] : order) {
        Ref<WeaponItem> item = copy(itemTemplate, container->object()).get<WeaponItem>();
        item->object().setName(weapons[static_cast<size_t>(weapon)]->name());
        item->weaponId = weapon;
        items.push_back(item);
    }
}

void WeaponsMenu::onFilter() {
    const auto pressed = std::ranges::find(filters, Toggle::current);
    if (pressed != filters.end() && (*pressed)->value()) SelectItems(static_cast<int>(pressed - filters.begin()));
}

void WeaponsMenu::SelectItems(int group) {
    Ref<WeaponItem> first;
    for (const Ref<WeaponItem>& item : items) {
        const WeaponParamsObj& weapon = *Tess::IS->weaponParams[static_cast<size_t>(item->weaponId)];
        const bool isOwned = Tess::GPS->hasWeapon(item->weaponId);
        const bool isShown = static_cast<int>(weapon.weaponGroup) == group &&
                             (isOwned || !weapon.hidden || weapon.caseType != CaseType::none);
        item->object().setActive(isShown);
        if (isShown && !first) first = item;
    }
    onSelectWeapon(first);
}

void WeaponsMenu::WeaponsUpdate() {
    for (const Ref<WeaponItem>& item : items) item->Invalidate();
    onSelectWeapon(selecteditem);
}

void WeaponsMenu::onSelectWeapon(const Ref<WeaponItem>& item) {
    if (selecteditem && selecteditem != item) selecteditem->setSelected(false);
    const bool isNew = selecteditem != item;
    selecteditem = item;
    info->object().setActive(bool(item));
    if (!item) return;
    item->setSelected(true);
    info->ShowWeapon(item->weaponId);
    if (isNew) slots->stop();
    if (room_ && room_->weaponId() != item->weaponId) room_->onSelectWeapon(item->weaponId);
}

void WeaponsMenu::onFindClick() { showCaseOf({InventarType::weapons, selecteditem->weaponId}); }

void WeaponsMenu::onUseClick() {
    slots->SelectSlot({InventarType::weapons, selecteditem->weaponId});
    SystemMessages::tellInMenu(Localize::T("Press the place where you want it"));
}

void WeaponsMenu::onBuyClick() { WeaponDialog::offer(selecteditem->weaponId); }

}
