#pragma once

#include "engine/ui/Button.h"
#include "game/menus/FieldCardsParent.h"

namespace tess {

// Three cards become a new one. The better they are, the better it is likely to be.
class CraftTabCards : public FieldCardsParent {
    COMPONENT(CraftTabCards, FieldCardsParent)

public:
    List<Ref<SlotCard>> slots;    // laid aside for it; a press gives one back
    Ref<Button> buttonCraft;
    List<Ref<Label>> probabilities;    // by rarity
    Ref<Object> animObj;               // shows the new card, which is selectedCard

    void GetSlotIndex();
    void OnCraft();
    void CancleAnimation();

protected:
    void enabled() override;
    void disabled() override;
    void chosen(const CardProgress& card) override;

private:
    void UpdateCraft();
    void ReturnCard(SlotCard& slot);
    List<CardProgress> cards() const;
};

}
