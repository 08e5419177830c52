#include "game/menus/CraftTabCards.h"

#include "engine/base/format.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"

namespace tess {

void CraftTabCards::describe(Describe<CraftTabCards>& tab) {
    tab.field("slots", &CraftTabCards::slots)
        .field("buttonCraft", &CraftTabCards::buttonCraft)
        .field("probabilities", &CraftTabCards::probabilities)
        .field("worth", &CraftTabCards::worth)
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
    if (!Tess::GPS) return;    // the program is ending
    for (const Ref<SlotCard>& slot : slots) ReturnCard(*slot);
}

List<CardProgress> CraftTabCards::cards() const {
    List<CardProgress> given;
    for (const Ref<SlotCard>& slot : slots) {
        if (slot->card()) given.push_back(slot->card());
    }
    return given;
}

// Puts the card of the pressed tile into the first free slot.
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
    int coins = 0;
    for (const cardRules::Card& card : given) coins += cardRules::price(card);
    worth->setText(inThousands(coins));
    for (size_t i = 0; i < probabilities.size(); ++i) probabilities[i]->setText(std::to_string(odds[i]) + "%");
    buttonCraft->setEnabled(given.size() == slots.size() && !Tess::SS->isAwaited("craft"));
}

void CraftTabCards::OnCraft() {
    const List<CardProgress> given = cards();
    if (given.size() != slots.size()) return;
    Tess::GPS->Craft(given, {*this, [this](bool done, const CardProgress& card) {
                                 if (!done) {
                                     tellRefusal();
                                     return UpdateCraft();
                                 }
                                 for (const Ref<SlotCard>& slot : slots) slot->ResetCard();
                                 show(card);
                                 animObj->setActive(true);
                                 OnInvalidate(false);
                                 UpdateCraft();
                             }});
    buttonCraft->setEnabled(false);
}

void CraftTabCards::CancleAnimation() { animObj->setActive(false); }

}
