#pragma once

#include "engine/ui/Label.h"
#include "game/catalogue/FastInventar.h"

namespace tess {

class Image;

// A button with a price in coins or in the platform's money.
class PriceButton : public Component {
    COMPONENT(PriceButton, Component)

public:
    Ref<Object> gold;    // the coin symbol
    Ref<Image> tx;       // symbol of the platform's money
    Ref<Label> text;

    bool isGold() const { return ismoney; }
    void setGold(bool inCoins);
    void setText(const std::string& price);
    void setValue(int coins);                 // number of pieces, for a price in coins
    void setFi(const FastInventar& thing);    // the platform's price of this thing; counts for the others
    // The wish that a press sends to the server (ServerScript.h). The button is disabled until the server has answered.
    void asksFor(std::string wish) { wish_ = std::move(wish); }

protected:
    void update() override;

private:
    bool ismoney = true;
    std::string wish_, price_;
    bool waits_ = false;
};

// A text with an amount of the platform's money.
class RealPriceButton : public Component {
    COMPONENT(RealPriceButton, Component)

public:
    std::string str = "{0}";
    Ref<Image> gold;
    Ref<Label> text;

    void setValue(int amount);

protected:
    void start() override;
};

}
