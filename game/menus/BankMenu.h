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
    Ref<Label> money1, money2, moneyold;    // the price, the coins, and how many it were without a bonus
    Ref<Sprite> txBucks;
    Ref<Image> unit;    // the platform's money, where it has a picture
    Ref<Button> buy;

    void show(int package, const std::string& sold, float usual);    // usual: how many it were else; 0 says nothing

private:
    void onBuy(int package);
};

// Sells coins for the platform's money, the largest package first.
class BankMenu : public Component {
    COMPONENT(BankMenu, Component)

public:
    Ref<Grid> grid;
    Asset<Template> bankitem;    // with a BankButton
    Ref<Object> firstTwice;      // for those who have never paid

    void FillBank();

protected:
    void enabled() override { FillBank(); }

private:
    List<Ref<BankButton>> buttons;
};

// The same from any page, as a dialog with all buttons in place.
class BankDialog : public Component {
    COMPONENT(BankDialog, Component)

public:
    List<Ref<BankButton>> buttons;
    Ref<Object> firstTwice;    // for those who have never paid
    void EventUpdatePlayerMoney();

protected:
    void enabled() override { EventUpdatePlayerMoney(); }
};

}
