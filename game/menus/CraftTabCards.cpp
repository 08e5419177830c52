#include "game/menus/CraftTabCards.h"

#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"

namespace tess {

void CraftTabCards::describe(Describe<CraftTabCards>& tab) {
    tab.field("slots", &CraftTabCards::slots)
        .field("buttonCraft", &CraftTabCards::buttonCraft)
        .field("probabilities", &CraftTabCards::probabilities)
        .field("animObj", &CraftTabCards::animObj)
        .method("GetSlotIndex", &CraftTabCards::GetSlotIndex)
        .method("OnCraft", &CraftTabCards::OnCraft)
        .method("CancleAnimation", &CraftTabCards::CancleAnimation);
}

void CraftTabCards::enabled() {
    animObj->setActive(false);
    OnInvalidate(true);
    UpdateCraft();
}

void CraftTabCards::disabled() {
    if (!Tess::GPS) return;    // the game ends
    for (const Ref<SlotCard>& slot : slots) ReturnCard(*slot);
}

List<CardProgress> CraftTabCards::cards() const {
    List<CardProgress> given;
    for (const Ref<SlotCard>& slot : slots) {
        if (slot->card()) given.push_back(slot->card());
    }
    return given;
}

// A tile was pressed: its card goes into the first free slot.
void CraftTabCards::chosen(const CardProgress& card) {
    const auto free = std::ranges::find_if(slots, [](const Ref<SlotCard>& slot) { return !slot->card(); });
    if (free == slots.end() || !card) return;
    (*free)->FillCard(card.index, card.levelCard, false);
    Tess::GPS->HiddenCard(card.index, card.levelCard, 1, true);
    OnInvalidate(false);
    UpdateCraft();
}

void CraftTabCards::GetSlotIndex() {
    ReturnCard(*SlotCard::current);
    OnInvalidate(false);
    UpdateCraft();
}

void CraftTabCards::ReturnCard(SlotCard& slot) {
    if (const CardProgress card = slot.card()) Tess::GPS->HiddenCard(card.index, card.levelCard, 1, false);
    slot.ResetCard();
}

void CraftTabCards::UpdateCraft() {
    List<cardRules::Card> given;
    for (const CardProgress& card : cards()) given.push_back(Tess::GPS->CardRule(card));
    const cardRules::Odds odds = cardRules::odds(given);
    for (size_t i = 0; i < probabilities.size(); ++i) probabilities[i]->setText(std::to_string(odds[i]) + "%");
    buttonCraft->setEnabled(given.size() == slots.size());
}

void CraftTabCards::OnCraft() {
    const List<CardProgress> given = cards();
    if (given.size() != slots.size()) return;
    const bool isSent = Tess::GPS->Craft(given, [tab = Ref(*this)](bool done, const CardProgress& card) {
        if (!tab) return;
        if (!done) {
            tellRefusal();
            return tab->UpdateCraft();
        }
        for (const Ref<SlotCard>& slot : tab->slots) slot->ResetCard();
        tab->show(card);
        tab->animObj->setActive(true);
        tab->OnInvalidate(false);
        tab->UpdateCraft();
    });
    if (isSent) buttonCraft->setEnabled(false);
}

void CraftTabCards::CancleAnimation() { animObj->setActive(false); }

}
