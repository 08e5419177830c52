#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace tess {

// A button that shows its price at the first press, and buys at the second one.
class UpgradeButton : public Component {
    COMPONENT(UpgradeButton, Component)

public:
    Ref<Label> label;
    Ref<Object> coin;
    std::string text;    // empty: "Upgrade"

    void offer(int price, bool isUsable);    // sets the price
    bool isConfirmed();                      // true at the second press; opens the bank when the player has too few coins

private:
    void ShowPrice(bool show);
    int price_ = 0;
    bool showPrice_ = false;
};

}
