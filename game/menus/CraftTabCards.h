#pragma once

#include "engine/ui/Button.h"
#include "game/menus/FieldCardsParent.h"

namespace tess {

// Crafts three cards into a new one. Better cards raise the chance of a good result.
class CraftTabCards : public FieldCardsParent {
    COMPONENT(CraftTabCards, FieldCardsParent)

public:
    List<Ref<SlotCard>> slots;    // the cards to craft; a press takes a card back
    Ref<Button> buttonCraft;
    List<Ref<Label>> probabilities;    // chances by rarity
    Ref<Label> worth;                  // coins for the cards if they were sold
    Ref<Object> animObj;               // shows the new card, which is also `selectedCard`

    void begin(const CardProgress& card) { chosen(card); }    // with the card that was chosen in the collection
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
