#pragma once

#include "game/menus/SlotCard.h"
#include "game/menus/UpgradeButton.h"

namespace tess {

// A card that a character wears, large. It can be made better there; his own one rises with him.
class UpgradeCardsDialog : public Component {
    COMPONENT(UpgradeCardsDialog, Component)

public:
    Ref<SlotCard> card;
    Ref<SpecificationsSkills> details;
    Ref<UpgradeButton> upgradeBt;

    void FillSlot(int character, int slot);
    void OnUpgrade();

private:
    int character_ = 0, slot_ = 0;
};

}
