#pragma once

#include "engine/ui/Button.h"
#include "game/menus/itemDialogs.h"

namespace tess {

// Lists the advantages of VIP players, and sells them.
class VIPMenu : public Component {
    COMPONENT(VIPMenu, Component)

public:
    Ref<Label> label, expireLabel;
    Ref<Object> activate, vipactive;    // for the others, for VIP players
    List<Ref<Button>> buttons;          // a day, a week, a month

    static std::string tariffName(size_t tariff);
    // How long something still runs that ends at this time of the game clock.
    static std::string ExpriteTime(float end);
    void onBuyClick();

protected:
    void enabled() override { EventBuyVIPDone(); }

private:
    void EventBuyVIPDone();
};

// The same for coins.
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
