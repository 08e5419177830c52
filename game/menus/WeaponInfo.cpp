#include "game/menus/WeaponInfo.h"

#include "engine/base/format.h"
#include "engine/ui/Look.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/UpgradeWeaponDialog.h"
#include "game/menus/WeaponItem.h"
#include "game/menus/cases.h"
#include "game/progress/OfferBox.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"

#include <cmath>

namespace tess {

void WeaponParams::describe(Describe<WeaponParams>& row) {
    row.field("slider", &WeaponParams::slider)
        .field("next", &WeaponParams::next)
        .field("label", &WeaponParams::label)
        .field("gain", &WeaponParams::gain)
        .field("button", &WeaponParams::button)
        .field("price", &WeaponParams::price)
        .field("most", &WeaponParams::most)
        .field("maxValue", &WeaponParams::maxValue)
        .property("value", &WeaponParams::value, &WeaponParams::setValue);
}

void WeaponParams::setValue(float value) {
    value_ = value;
    slider->setValue(value / maxValue);
    label->setText(shortest(value));
}

void WeaponParams::showNext(float more, int cost) {
    more = std::nearbyint(more * 10) / 10;
    next->setValue(cost > 0 ? (value_ + more) / maxValue : 0);
    gain->setText(cost > 0 && more > 0 ? "+" + shortest(more) : "");
    button->object().setActive(cost > 0);
    price->setGold(true);
    price->setValue(cost);
}

void WeaponInfo::describe(Describe<WeaponInfo>& info) {
    info.field("title", &WeaponInfo::title)
        .field("state", &WeaponInfo::state)
        .field("opening", &WeaponInfo::opening)
        .field("prms", &WeaponInfo::prms)
        .field("buy", &WeaponInfo::buy)
        .field("use", &WeaponInfo::use)
        .field("find", &WeaponInfo::find)
        .field("skinBtn", &WeaponInfo::skinBtn)
        .field("weaponId", &WeaponInfo::weaponId)
        .method("onSkinSetup", &WeaponInfo::onSkinSetup)
        .method("WeaponUpgradeEvent", &WeaponInfo::refresh)
        .method("WeaponsUpdate", &WeaponInfo::refresh);
}

void WeaponInfo::refresh() {
    if (weaponId >= 0) ShowWeapon(weaponId);
}

void WeaponInfo::ShowWeapon(int weapon) {
    weaponId = weapon;
    const WeaponParamsObj& record = *Tess::IS->weaponParams[static_cast<size_t>(weapon)];
    const WeaponUpgradeData levels = WeaponUpgrade::getUpgradeData(weapon);
    const std::array<float, 5> values = WeaponUpgrade::getUpgradeValue(weapon),
                               better = WeaponUpgrade::getUpgradeValue(weapon, true);
    const bool isOwned = Tess::GPS->hasWeapon(weapon);
    title->setText(Localize::weaponNames[static_cast<size_t>(weapon)]);
    state->setText(isPriced(weapon) ? "" : weaponState(weapon));
    state->setColor(Look::current().colorOf(isOwned ? "green" : "gold"));

    for (size_t i = 0; i < prms.size(); ++i) {
        constexpr size_t accuracy = 1, rateOfFire = 2, clip = 3;
        const float steps = i == rateOfFire ? 10 : 1;    // only the rate of fire has a decimal
        const int cost = isOwned ? WeaponUpgrade::price(weapon, static_cast<int>(i)) : 0;
        prms[i]->setValue(std::nearbyint(values[i] * steps) / steps);
        prms[i]->showNext(better[i] - values[i], cost);
        prms[i]->most->setActive(isOwned && cost == 0 && levels.upgradeAvail[i] > 1);
        prms[i]->button->object().parent()->setActive(isOwned);    // leaves its place to the bar
        prms[i]->button->onClick = Delegate([this, i] { onUpgrade(static_cast<int>(i)); });
        const bool isOfGuns = i == accuracy || i >= clip;
        const bool hasIt = i != accuracy || levels.upgradeValue[accuracy] > 0;
        prms[i]->object().setActive(!isOfGuns || (record.UsingBullets > 0 && hasIt));
    }
    buy->setGold(true);
    buy->setValue(OfferBox::price({InventarType::weapons, weapon}));
    buy->asksFor(wishFor("weapon", weapon));
    buy->object().setActive(!isOwned && isForSale(weapon));
    const bool isEarly = !isOwned && isForSale(weapon) && WeaponRang::needParamsUpgrade(weapon);
    opening->object().setActive(isEarly);
    opening->setText(
        formatText(Localize::T("Opening it now costs {0} more"), inThousands(Tess::IS->needLevelPrice(record.needLevel))));
    use->object().setActive(isOwned);
    find->object().setActive(!isOwned && record.caseType != CaseType::none && hasCases());
    skinBtn->object().setActive(WeaponSkins::Count(weapon) > 0);
}

void WeaponInfo::onSkinSetup() { Tes2Menu::instance()->OpenTab("wskins_menu"); }

void WeaponInfo::onUpgrade(int quality) {
    if (ownsForGood(weaponId))
        Tes2Menu::Find<UpgradeWeaponDialog>("dialog_upgrade_weapon")->Show(weaponId, quality);
    else
        Tes2UI::MessageBox(Localize::no_weapon_upgrade);
}

}
