#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/ProgressBar.h"
#include "game/ui/prices.h"

namespace tess {

// Shows one quality of a weapon, with a button that improves it. The price stands on the button.
class WeaponParams : public Component {
    COMPONENT(WeaponParams, Component)

public:
    Ref<ProgressBar> slider, next;    // now, and after the next step
    Ref<Label> label, gain;
    Ref<Button> button;
    Ref<PriceButton> price;
    Ref<Object> most;    // there is no better one
    float maxValue = 100;

    float value() const { return value_; }
    void setValue(float value);
    void showNext(float value, int cost);    // 0: it isn't for sale

private:
    float value_ = 0;
};

// Shows the chosen weapon's qualities, with buttons to buy, use and paint it.
class WeaponInfo : public Component {
    COMPONENT(WeaponInfo, Component)

public:
    Ref<Label> title, state;
    List<Ref<WeaponParams>> prms;    // damage, accuracy, rate of fire, clip, ammunition
    Ref<PriceButton> buy;
    Ref<Button> use, find;    // find the case that holds it
    Ref<Button> skinBtn;      // paints for it
    int weaponId = -1;

    void ShowWeapon(int weapon);
    void onSkinSetup();

private:
    void refresh();
    void onUpgrade(int quality);
};

}
