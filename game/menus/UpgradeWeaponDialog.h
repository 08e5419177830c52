#pragma once

#include "engine/ui/Button.h"
#include "game/ui/prices.h"

namespace tess {

// Sells the next level of a weapon's quality, or of the ammunition with which the weapon starts a battle.
class UpgradeWeaponDialog : public Component {
    COMPONENT(UpgradeWeaponDialog, Component)

public:
    Ref<PriceButton> price;
    Ref<Label> title, gain;
    Ref<Button> btn;

    void Show(int weapon, int quality);
    void OnUpgradeClick();

private:
    void refresh();    // updates the price, which an offer may have changed
    int weaponId_ = -1, numParam_ = 0, step_ = 0, cost_ = 0;
};

}
