#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/ProgressBar.h"
#include "game/ui/prices.h"

namespace tess {

// Shows one quality of a weapon, with a button that buys its next level.
class WeaponParams : public Component {
    COMPONENT(WeaponParams, Component)

public:
    Ref<ProgressBar> slider, next;    // the current value, and that of the next level
    Ref<Label> label, gain;
    Ref<Button> button;
    Ref<PriceButton> price;
    Ref<Object> most;    // shown at the highest level
    float maxValue = 100;

    float value() const { return value_; }
    void setValue(float value);
    void showNext(float more, int cost);    // cost 0: the next level isn't for sale

private:
    float value_ = 0;
};

// Shows the qualities of the chosen weapon, with buttons to buy, use and paint it.
class WeaponInfo : public Component {
    COMPONENT(WeaponInfo, Component)

public:
    Ref<Label> title, state;
    Ref<Label> opening;              // what a weapon above the player's level costs besides its price
    List<Ref<WeaponParams>> prms;    // damage, accuracy, rate of fire, clip and ammunition
    Ref<PriceButton> buy;
    Ref<Button> use, find;    // `find` opens the case that contains the weapon
    Ref<Button> skinBtn;      // opens the weapon's paints
    int weaponId = -1;

    void ShowWeapon(int weapon);
    void onSkinSetup();

private:
    void refresh();
    void onUpgrade(int quality);
};

}
