#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace tess {

// A button that shows its price at the first press, and pays it at the second one.
class UpgradeButton : public Component {
    COMPONENT(UpgradeButton, Component)

public:
    Ref<Label> label;
    Ref<Object> coin;
    std::string text;    // none: "Upgrade"

    void offer(int price, bool isUsable);    // what it sells from now on
    bool isConfirmed();                      // leads to the bank when the coins don't suffice

private:
    void ShowPrice(bool show);
    int price_ = 0;
    bool showPrice_ = false;
};

}
