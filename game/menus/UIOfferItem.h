#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/progress/OfferBox.h"

namespace tess {

// The tile of an offer on the home page.
class UIOfferItem : public Component {
    COMPONENT(UIOfferItem, Component)

public:
    std::shared_ptr<const Offer> offer;
    Ref<Sprite> sprite;
    Ref<Label> title, label;    // the label counts down the last two days
    void OnClick();

protected:
    void start() override;
    void update() override;
};

// Shows the details of an offer. The home page passes the offer on to the dialog.
class OfferDialog : public Component {
    COMPONENT(OfferDialog, Component)

public:
    std::shared_ptr<const Offer> offer;
    virtual void OfferInit() {}
    void onBank();    // opens the bank

protected:
    void enabled() override {
        if (offer) OfferInit();
    }
};

// Shows the package of coins that the offer enlarges.
class OfferDialogBank : public OfferDialog {
    COMPONENT(OfferDialogBank, OfferDialog)

public:
    Ref<Label> snValue, goldValue;    // the price, and the coins
    Ref<Sprite> picture;
    void OfferInit() override;
};

// Shows the things whose price the offer lowers.
class OfferDialogDiscount : public OfferDialog {
    COMPONENT(OfferDialogDiscount, OfferDialog)

public:
    Ref<Grid> cont;
    Asset<Template> itemTemplate;    // has an ItemDescIcon
    void OfferInit() override;
    void OnThing();
    void OnButton();    // opens the page where the things are sold

private:
    bool isWeapon_ = false;
};

}
