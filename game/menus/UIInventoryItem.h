#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/catalogue/FastInventar.h"
#include "game/ui/prices.h"

namespace tess {

// A thing in the shop, with the player's number of them and the price.
class UIInventoryItem : public Component {
    COMPONENT(UIInventoryItem, Component)

public:
    Ref<Label> title, about, cnt, damage, term;    // the last: how long it is still rented
    Ref<Sprite> tx;
    Ref<Object> rangLock;     // he can't buy it yet
    Ref<PriceButton> btn;
    Ref<Button> openBtn;      // of cases that he has
    Ref<Object> videos;       // instead of both: they bring what isn't for sale
    Ref<Object> checkmark;    // it is chosen

    FastInventar fi;
    int itemId() const { return fi.Num; }
    void setItemId(int number) { fi = {InventarType::items, number}; }
    void setValue(bool isChosen) { checkmark->setActive(isChosen); }
    void Invalidate();
    virtual void OnBuyClick() {}

protected:
    void start() override { Invalidate(); }
    void update() override;

private:
    void showPrice(bool isForSale, bool isOwned);
};

// Belongs to the ShopMenu above it.
class SpecItem : public UIInventoryItem {
    COMPONENT(SpecItem, UIInventoryItem)

public:
    void OnBuyClick() override;

private:
    void click();
};

}
