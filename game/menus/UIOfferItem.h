#pragma once

#include "engine/scene/Component.h"
#include "game/progress/OfferBox.h"

namespace tess {

// The tile of an offer on the home page.
class UIOfferItem : public Component {
    COMPONENT(UIOfferItem, Component)

public:
    std::shared_ptr<const Offer> offer;
    void OnClick();
};

// Tells of the offer that the home page has given it.
class OfferDialog : public Component {
    COMPONENT(OfferDialog, Component)

public:
    std::shared_ptr<const Offer> offer;
};

}
