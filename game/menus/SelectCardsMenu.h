#pragma once

#include "engine/ui/Button.h"
#include "game/menus/FieldCardsParent.h"
#include "game/menus/UpgradeButton.h"

namespace tess {

// Lets the player choose the card for a slot of a character.
class SelectCardsMenu : public FieldCardsParent {
    COMPONENT(SelectCardsMenu, FieldCardsParent)

public:
    Ref<Button> selectBt, replaceBt, takeOffBt;
    Ref<UpgradeButton> upgradeBt;
    Ref<Label> CardIsUsedLabel;    // the reason why the chosen card doesn't fit, or a request to choose one
    Ref<Label> place;              // name of the character

    void OnSelectSlot(int character, int slot);
    void OnSelect();
    void OnReplace() { OnSelect(); }
    void OnTakeOff();
    void OnClickMerge();

protected:
    void chosen(const CardProgress& card) override;
    bool isUseless(const CardProgress& card) const override { return !conflict(card).empty(); }

private:
    const CardProgress& worn() const;
    std::string conflict(const CardProgress& card) const;
    void replace(const CardProgress& card);
    int selectChar = 0, slot = 1;
    bool usedCard = false;    // the worn card is shown first
    bool upgradesWorn_ = false;
};

}
