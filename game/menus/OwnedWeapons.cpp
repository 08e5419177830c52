#include "game/menus/OwnedWeapons.h"

#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

#include <algorithm>

namespace tess {

void OwnedWeapons::describe(Describe<OwnedWeapons>& weapons) {
    weapons.field("slots", &OwnedWeapons::slots)
        .field("list", &OwnedWeapons::list)
        .field("itemTemplate", &OwnedWeapons::itemTemplate)
        .method("WeaponsUpdate", &OwnedWeapons::fill);
}

void OwnedWeapons::fill() {
    if (!Tess::GPS || !Tess::IS) return;
    for (const Ref<SlotItem>& old : std::exchange(weapons_, {})) destroy(old->object());
    const auto& catalogue = Tess::IS->weaponParams;
    std::vector<int> owned;
    for (size_t weapon = 0; weapon < catalogue.size(); ++weapon) {
        if (Tess::GPS->inventarWeapons[weapon] > 0) owned.push_back(static_cast<int>(weapon));
    }
    auto place = [&](int weapon) { return std::pair(catalogue[weapon]->page, catalogue[weapon]->order); };
    std::sort(owned.begin(), owned.end(), [&](int a, int b) { return place(a) < place(b); });
    for (int number : owned) {
        const FastInventar weapon(InventarType::weapons, number);
        Ref<SlotItem> item = copy(itemTemplate, list->object()).get<SlotItem>();
        item->object().setName(catalogue[number]->name());
        item->setInvItem(weapon);
        item->onClick = Delegate([this, weapon] { choose(weapon); });
        weapons_.push_back(item);
    }
}

void OwnedWeapons::update() {
    for (const Ref<SlotItem>& weapon : weapons_) weapon->mark(weapon->invItem() == slots->currentItem);
}

void OwnedWeapons::choose(const FastInventar& weapon) {
    if (slots->currentItem == weapon)
        slots->stop();
    else
        slots->SelectSlot(weapon);
}

}
