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

// Tells of the offer that the home page has given it.
class OfferDialog : public Component {
    COMPONENT(OfferDialog, Component)

public:
    std::shared_ptr<const Offer> offer;
    virtual void OfferInit() {}
    void onBank();    // to the shop

protected:
    void enabled() override {
        if (offer) OfferInit();
    }
};

// Shows the package of coins that brings more.
class OfferDialogBank : public OfferDialog {
    COMPONENT(OfferDialogBank, OfferDialog)

public:
    Ref<Label> snValue, goldValue;    // the price, the coins
    Ref<Sprite> picture;
    void OfferInit() override;
};

// Shows the things with a lower price.
class OfferDialogDiscount : public OfferDialog {
    COMPONENT(OfferDialogDiscount, OfferDialog)

public:
    Ref<Grid> cont;
    Asset<Template> itemTemplate;    // with an ItemDescIcon
    void OfferInit() override;
    void OnThing();
    void OnButton();    // to where that is sold

private:
    bool isWeapon_ = false;
};

}
