#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

// A package of coins.
class BankButton : public Component {
    COMPONENT(BankButton, Component)

public:
    Ref<Label> money1, money2, moneyold;    // the price, the coins, and the coins without a bonus
    Ref<Sprite> txBucks;
    Ref<Image> unit;    // the symbol of the platform's money, if there is one
    Ref<Button> buy;

    void show(int package, const std::string& sold, float usual);    // usual: coins without the offer; 0 hides them

private:
    void onBuy(int package);
};

// Sells coins for the platform's money, the largest package first.
class BankMenu : public Component {
    COMPONENT(BankMenu, Component)

public:
    Ref<Grid> grid;
    Asset<Template> bankitem;    // has a BankButton
    Ref<Object> firstTwice;      // shown until the player's first payment

    void FillBank();

protected:
    void enabled() override { FillBank(); }

private:
    List<Ref<BankButton>> buttons;
};

// The bank as a dialog that opens on any page. Its buttons have fixed places.
class BankDialog : public Component {
    COMPONENT(BankDialog, Component)

public:
    List<Ref<BankButton>> buttons;
    Ref<Object> firstTwice;    // shown until the player's first payment
    void EventUpdatePlayerMoney();

protected:
    void enabled() override { EventUpdatePlayerMoney(); }
};

}
