#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Sprite.h"
#include "game/ui/prices.h"

namespace tess {

// A parameter of the account in the overview. A press opens the dialog with the next step.
class PlayerProgress : public Component {
    COMPONENT(PlayerProgress, Component)

public:
    Ref<Sprite> slider;
    Ref<Label> value, title;
    void OnClick();
};

// The parameters health, armour, speed and defence. They count for all characters of the player.
class UpgradeParamsDialog : public Component {
    COMPONENT(UpgradeParamsDialog, Component)

public:
    List<Ref<PlayerProgress>> playerProgress;

    void UpgradeParamRecountBonuces();
    void OnUpgradePlayerParam(const Ref<PlayerProgress>& row);

protected:
    void enabled() override { UpgradeParamRecountBonuces(); }
};

// Sells the next step of a parameter, at twice the price while the player's level is too low for it.
class UpgradePlayerDialog : public Component {
    COMPONENT(UpgradePlayerDialog, Component)

public:
    Ref<Label> title, btnText, minLevelLabel, maximumLabel;
    Ref<PriceButton> price;    // on the button
    Ref<Button> btn;

    void Show(int parameter);
    void OnUpgradeClick();

private:
    int numParam_ = 0, step_ = 0, cost_ = 0;
    bool goodLevel_ = true;
};

}
