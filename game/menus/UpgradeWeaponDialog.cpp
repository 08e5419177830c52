#include "game/menus/UpgradeWeaponDialog.h"

#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

namespace {

constexpr int ammunition = 4;

}

void UpgradeWeaponDialog::describe(Describe<UpgradeWeaponDialog>& dialog) {
    dialog.field("price", &UpgradeWeaponDialog::price)
        .field("title", &UpgradeWeaponDialog::title)
        .field("btn", &UpgradeWeaponDialog::btn)
        .method("OnUpgradeClick", &UpgradeWeaponDialog::OnUpgradeClick)
        .method("PurchaseRefused", &UpgradeWeaponDialog::PurchaseRefused);
}

void UpgradeWeaponDialog::Show(int weapon, int quality) {
    weaponId_ = weapon;
    numParam_ = quality;
    const auto part = static_cast<size_t>(quality);
    if (quality == ammunition) {
        const auto kind = static_cast<size_t>(Tess::IS->weaponParams[static_cast<size_t>(weapon)]->BulletsType);
        title->setText(Localize::is_initial_ammo + " " + Localize::bulletsNames[kind]);
    } else {
        const int level = WeaponUpgrade::getUpgradeData(weapon).upgradeIndex[part];
        title->setText(Localize::weapon_upgrade_name[part] + " - " + Localize::ui_lvl + " " + std::to_string(level + 1));
    }
    cost_ = WeaponUpgrade::price(weapon, quality);
    price->setGold(true);
    price->setValue(cost_);
    btn->setEnabled(true);
    object().setActive(true);
}

void UpgradeWeaponDialog::OnUpgradeClick() {
    if (!Tes2Menu::CanPay(cost_)) return;
    btn->setEnabled(false);
    if (numParam_ != ammunition)
        return Tess::SS->UpgradeWeapon(weaponId_, numParam_, [this](const std::string&) { done(); });
    const WeaponParamsObj& record = *Tess::IS->weaponParams[static_cast<size_t>(weaponId_)];
    Tess::SS->BuyBullets(record.BulletsType, record.initialAmountIndex, [this](const std::string& answer) {
        Tess::IS->BuyBulletsDone(answer);
        done();
    });
}

void UpgradeWeaponDialog::done() {
    Tess::SendSceneMessage("WeaponUpgradeEvent");
    get<ModalChild>()->CloseOk();
}

}
