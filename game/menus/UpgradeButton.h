#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace tess {

// Says what it does; the first press shows the price instead, the second one pays it.
class UpgradeButton : public Component {
    COMPONENT(UpgradeButton, Component)

public:
    Ref<Label> label;
    Ref<Object> coin;
    std::string text;    // none: "Upgrade"

    void offer(int price, bool isUsable);    // what it sells from now on
    bool isConfirmed();                      // who can't pay is led to the bank

private:
    void ShowPrice(bool show);
    int price_ = 0;
    bool showPrice_ = false;
};

}
