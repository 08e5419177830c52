#pragma once

#include "engine/ui/Button.h"
#include "game/menus/itemDialogs.h"

namespace tess {

// Shows the advantages of VIP, and sells it.
class VIPMenu : public Component {
    COMPONENT(VIPMenu, Component)

public:
    Ref<Label> label, expireLabel;
    Ref<Object> activate, vipactive;    // shown to players without VIP; shown to VIP players
    List<Ref<Button>> buttons;          // for a day, a week and a month

    static std::string tariffName(size_t tariff);
    // The remaining time of something that ends at `end` on the game clock.
    static std::string ExpriteTime(float end);
    void onBuyClick();

protected:
    void enabled() override { EventBuyVIPDone(); }

private:
    void EventBuyVIPDone();
};

// Sells VIP for coins.
class RentVIPDialog : public TariffDialog {
    COMPONENT(RentVIPDialog, TariffDialog)

protected:
    void enabled() override;
    std::string tariffName(size_t tariff) const override { return VIPMenu::tariffName(tariff); }
    int priceOf(size_t tariff) const override;
    std::string wish(size_t tariff) const override;
    void buy(int tariff) override;
};

}
