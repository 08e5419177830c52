#pragma once

#include "engine/ui/Button.h"
#include "game/ui/prices.h"

namespace tess {

// Sells the next level of one quality of a weapon, or of the ammunition that it begins a battle with.
class UpgradeWeaponDialog : public Component {
    COMPONENT(UpgradeWeaponDialog, Component)

public:
    Ref<PriceButton> price;
    Ref<Label> title;
    Ref<Button> btn;

    void Show(int weapon, int quality);
    void OnUpgradeClick();

private:
    void refresh();    // the price may have changed
    int weaponId_ = -1, numParam_ = 0, step_ = 0, cost_ = 0;
};

}
