#include "game/menus/UpgradeWeaponDialog.h"

#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"

#include <cmath>

namespace tess {

namespace {

constexpr int ammunition = 4;

}

void UpgradeWeaponDialog::describe(Describe<UpgradeWeaponDialog>& dialog) {
    dialog.field("price", &UpgradeWeaponDialog::price)
        .field("title", &UpgradeWeaponDialog::title)
        .field("gain", &UpgradeWeaponDialog::gain)
        .field("btn", &UpgradeWeaponDialog::btn)
        .method("OnUpgradeClick", &UpgradeWeaponDialog::OnUpgradeClick)
        .method("PurchaseRefused", &UpgradeWeaponDialog::refresh);
}

void UpgradeWeaponDialog::Show(int weapon, int quality) {
    weaponId_ = weapon;
    numParam_ = quality;
    const auto part = static_cast<size_t>(quality);
    step_ = WeaponUpgrade::getUpgradeData(weapon).upgradeIndex[part];
    if (quality == ammunition) {
        const auto kind = static_cast<size_t>(Tess::IS->weaponParams[static_cast<size_t>(weapon)]->BulletsType);
        price->asksFor(wishFor("ammunition", static_cast<int>(kind)));
        title->setText(Localize::is_initial_ammo + " " + Localize::bulletsNames[kind]);
    } else {
        price->asksFor(wishFor("upgrade", weapon, quality));
        title->setText(Localize::weapon_upgrade_name[part] + " - " + Localize::ui_lvl + " " + std::to_string(step_ + 1));
    }
    const float more = WeaponUpgrade::getUpgradeValue(weapon, true)[part] - WeaponUpgrade::getUpgradeValue(weapon)[part];
    gain->setText("+" + shortest(std::nearbyint(more * 10) / 10));
    cost_ = WeaponUpgrade::price(weapon, quality);
    price->setGold(true);
    price->setValue(cost_);
    object().setActive(true);
}

void UpgradeWeaponDialog::refresh() {
    if (!object().isActive()) return;
    if (WeaponUpgrade::price(weaponId_, numParam_) > 0)
        Show(weaponId_, numParam_);
    else
        get<ModalChild>()->CloseOk();
}

void UpgradeWeaponDialog::OnUpgradeClick() {
    if (!Tes2Menu::CanPay(cost_)) return;
    const ServerReply done{*this, [this](const std::string&) { get<ModalChild>()->CloseOk(); }};
    if (numParam_ != ammunition) return Tess::SS->UpgradeWeapon(weaponId_, numParam_, step_, cost_, done);
    Tess::SS->BuyBullets(Tess::IS->weaponParams[static_cast<size_t>(weaponId_)]->BulletsType, step_, cost_, done);
}

}
