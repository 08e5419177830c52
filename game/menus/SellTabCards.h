#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "game/menus/FieldCardsParent.h"

namespace tess {

// Sells cards for coins. The player can sell several equal cards at once.
class SellTabCards : public FieldCardsParent {
    COMPONENT(SellTabCards, FieldCardsParent)

public:
    Ref<Button> upCount, downCount, sellBt;
    Ref<Slider> countScroll;
    Ref<Label> countSellLabel, price;

    void sell(const CardProgress& card) { choose(card); }
    void onSlider();
    void OnClickMore() { UpdateText(countForSell + 1); }
    void OnClickLess() { UpdateText(countForSell - 1); }
    void OnClickSell();

protected:
    void enabled() override { OnInvalidate(true); }
    void chosen(const CardProgress& card) override;

private:
    void UpdateText(int count);
    int countForSell = 1, countAll = 0;
    bool _changing = false;    // the page itself moves the slider
};

}
