#include "game/menus/WeaponItem.h"

#include "engine/base/Clock.h"
#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/VIPMenu.h"
#include "game/menus/WeaponsMenu.h"
#include "game/progress/OfferBox.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/ui/pictures.h"

namespace tess {

namespace {

constexpr int64_t aDay = 86400, forEver = 1;

int64_t endOf(int weapon) { return Tess::GPS->inventarWeapons[static_cast<size_t>(weapon)]; }
const WeaponParamsObj& record(int weapon) { return *Tess::IS->weaponParams[static_cast<size_t>(weapon)]; }

}

bool ownsForGood(int weapon) {
    return endOf(weapon) == forEver || static_cast<double>(endOf(weapon)) > static_cast<double>(gameTime()) + 30 * aDay;
}

bool isForSale(int weapon) { return !record(weapon).hidden && OfferBox::price({InventarType::weapons, weapon}) > 0; }

bool isPriced(int weapon) {
    return !Tess::GPS->hasWeapon(weapon) && isForSale(weapon) && !WeaponRang::needParamsUpgrade(weapon);
}

std::string weaponState(int weapon) {
    if (ownsForGood(weapon)) return Localize::T("ui_bought");
    if (Tess::GPS->hasWeapon(weapon)) return VIPMenu::ExpriteTime(static_cast<float>(endOf(weapon)));
    if (record(weapon).hidden) return Localize::T("Only from cases");
    if (!isForSale(weapon)) return Localize::T("Comes with characters");
    if (WeaponRang::needParamsUpgrade(weapon)) return formatText(Localize::need_level, record(weapon).needLevel);
    return inThousands(OfferBox::price({InventarType::weapons, weapon}));
}

void WeaponItem::describe(Describe<WeaponItem>& item) { item.field("weaponId", &WeaponItem::weaponId); }

void WeaponItem::Invalidate() {
    const FastInventar weapon(InventarType::weapons, weaponId);
    show(nameOf(weapon), coloredPictureOf(weapon), weaponState(weaponId), isPriced(weaponId));
}

void WeaponItem::click() { object().getInParents<WeaponsMenu>()->onSelectWeapon(*this); }

}
