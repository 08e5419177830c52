#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/catalogue/FastInventar.h"
#include "game/ui/prices.h"

namespace tess {

// A thing in the shop, with its price and the number that the player has.
class UIInventoryItem : public Component {
    COMPONENT(UIInventoryItem, Component)

public:
    Ref<Label> title, about, cnt, damage, term;    // term: the remaining time of a rent
    Ref<Sprite> tx;
    Ref<Object> rangLock;    // lock; the player can't buy the thing yet
    Ref<PriceButton> btn;
    Ref<Button> openBtn;      // opens a case that the player has
    Ref<Object> videos;       // replaces both buttons for things that are only given for videos
    Ref<Object> checkmark;    // marks the chosen thing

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

// An entry of the ShopMenu that contains it.
class SpecItem : public UIInventoryItem {
    COMPONENT(SpecItem, UIInventoryItem)

public:
    void OnBuyClick() override;

private:
    void click();
};

}
