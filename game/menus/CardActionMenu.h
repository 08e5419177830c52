#pragma once

#include "game/menus/FieldCardsParent.h"
#include "game/menus/UpgradeButton.h"

namespace tess {

// The page of the collection: the effects of each card, and buttons to upgrade, merge and sell.
class CardActionMenu : public FieldCardsParent {
    COMPONENT(CardActionMenu, FieldCardsParent)

public:
    Ref<Button> btSell;
    Ref<UpgradeButton> btMerge;
    Ref<Label> hint;    // number of cards that a merge takes, or a request to choose a card

    void OnClickMerge();
    void OpenCraft();
    void OpenSell();

protected:
    void enabled() override;
    void chosen(const CardProgress& card) override;
};

}
