#pragma once

#include "engine/ui/Button.h"
#include "game/menus/FieldCardsParent.h"
#include "game/menus/UpgradeButton.h"

namespace tess {

// Chooses the card for one place of a character.
class SelectCardsMenu : public FieldCardsParent {
    COMPONENT(SelectCardsMenu, FieldCardsParent)

public:
    Ref<Button> selectBt, replaceBt, takeOffBt;
    Ref<UpgradeButton> upgradeBt;
    Ref<Label> CardIsUsedLabel;    // why the chosen card doesn't fit, or that one is wanted
    Ref<Label> place;              // of whom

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
    bool usedCard = false;    // the next one to be looked at is the worn one
    bool upgradesWorn_ = false;
};

}
