#include "game/menus/FieldCardsParent.h"

#include "engine/base/format.h"
#include "engine/ui/Toggle.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"
#include "game/ui/SystemMessages.h"

#include <map>

namespace tess {

void FieldCardsParent::describe(Describe<FieldCardsParent>& field) {
    field.field("grid", &FieldCardsParent::grid)
        .field("noCardslabel", &FieldCardsParent::noCardslabel)
        .field("count", &FieldCardsParent::count)
        .field("cardTemplate", &FieldCardsParent::cardTemplate)
        .field("scroll", &FieldCardsParent::scroll)
        .field("selectedCard", &FieldCardsParent::selectedCard)
        .field("details", &FieldCardsParent::details)
        .field("panel", &FieldCardsParent::panel)
        .method("OnSelectCard", &FieldCardsParent::OnSelectCard);
}

void FieldCardsParent::OnInvalidate(bool resetPosition) {
    for (const Ref<Object>& tile : grid->items()) {
        tile->setActive(false);    // the tile is only destroyed at the end of the frame
        destroy(tile);
    }
    std::map<std::pair<int, int>, int> counts;
    int all = 0;
    for (const CardProgress& card : Tess::GPS->cards) {
        if (card.hidden) continue;
        ++counts[{card.index, card.levelCard}];
        ++all;
    }
    for (const auto& [card, copies] : counts) {
        Ref<SlotCard> tile = copy(cardTemplate, grid->object()).get<SlotCard>();
        tile->FillCard(card.first, card.second, false, copies);
        tile->object().setName(Tess::IS->cardParams[card.first]->name() + std::to_string(card.second + 1));
        tile->notUse->setActive(isUseless(tile->card()));
    }
    noCardslabel->setActive(Tess::GPS->cards.empty());
    count->setText(formatText(Localize::T("Cards: {0}"), all));
    if (resetPosition) scroll->reset();
    mark(selectedCard->card());
}

// Fits the number of columns to the width.
void FieldCardsParent::update() {
    constexpr float tile = 99;
    const float gap = grid->gap(), room = grid->get<Widget>()->width();
    grid->setColumns(std::max(1, static_cast<int>((room + gap) / (tile + gap))));
}

void FieldCardsParent::OnSelectCard() { choose(SlotCard::current->card()); }

void FieldCardsParent::mark(const CardProgress& card) {
    for (const Ref<Object>& tile : grid->items()) {
        if (tile->get<SlotCard>()->card() == card) tile->get<Toggle>()->setValue(true);
    }
}

void FieldCardsParent::choose(const CardProgress& card) {
    show(card);
    mark(card);
    chosen(card);
}

void FieldCardsParent::show(const CardProgress& card) {
    selectedCard->FillCard(card);
    details->object().setActive(bool(card));
    if (panel) panel->setActive(bool(card));
    if (card) details->Fill(card.index, card.levelCard, CardProgress::topLevel);
}

// An upgrade uses up a card of the first level. To upgrade such a card of the collection, the player needs two of them.
bool FieldCardsParent::isMergeable(const CardProgress& card, bool isWorn) {
    if (!card || card.levelCard >= CardProgress::topLevel) return false;
    const int needed = card.levelCard == 0 && !isWorn ? 2 : 1;
    return Tess::GPS->CardCount(card.index, 0) >= needed;
}

bool FieldCardsParent::isAwaited(const char* change, const CardProgress& card) {
    return Tess::SS->isAwaited(wishFor(change, card.index, card.levelCard));
}

void FieldCardsParent::tellRefusal() {
    SystemMessages::tellInMenu(Localize::T("The server didn't agree. Nothing was changed"));
    refreshProfile();
}
}
