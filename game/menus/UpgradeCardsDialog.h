#pragma once

#include "engine/audio/AudioSource.h"
#include "game/menus/CardActionMenu.h"

namespace tess {

// Shows a card in a character's slot, and sells its next level. The character's own card rises with the character's level.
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

// Shows a card of the collection after an upgrade.
class MergeDialog : public Component {
    COMPONENT(MergeDialog, Component)

public:
    Ref<CardActionMenu> actionMenu;
    Ref<SlotCard> mergeCard;
    Ref<SpecificationsSkills> details;
    Ref<AudioSource> fanfare;

protected:
    void enabled() override;
};

}
