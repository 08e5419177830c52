#pragma once

#include "game/menus/FieldCardsParent.h"
#include "game/menus/UpgradeButton.h"

namespace tess {

// The collection: what each card does, and the ways to something better.
class CardActionMenu : public FieldCardsParent {
    COMPONENT(CardActionMenu, FieldCardsParent)

public:
    Ref<Button> btSell;
    Ref<UpgradeButton> btMerge;
    Ref<Label> hint;    // what a merge takes
    Ref<Object> panel;    // of the chosen card

    void OnClickMerge();
    void OpenCraft();
    void OpenSell();

protected:
    void enabled() override;
    void chosen(const CardProgress& card) override;
};

}
