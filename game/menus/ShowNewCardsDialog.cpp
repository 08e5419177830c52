#include "game/menus/ShowNewCardsDialog.h"

#include "engine/base/Clock.h"
#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/ui/HeadPanel.h"
#include "game/ui/ModalChild.h"
#include "game/ui/Tes2Menu.h"

#include <map>

namespace tess {

namespace {

cardsTypeRarity rarityOf(const Ref<SlotCard>& card) { return Tess::IS->cardParams[card->index]->rarityType; }

}

void ShowNewCardsDialog::describe(Describe<ShowNewCardsDialog>& dialog) {
    dialog.field("grid", &ShowNewCardsDialog::grid)
        .field("cardTemplate", &ShowNewCardsDialog::cardTemplate)
        .field("title", &ShowNewCardsDialog::title)
        .field("close", &ShowNewCardsDialog::close)
        .field("findSound", &ShowNewCardsDialog::findSound)
        .field("rareSound", &ShowNewCardsDialog::rareSound)
        .method("OnNext", &ShowNewCardsDialog::OnNext);
}

void ShowNewCardsDialog::FillGrid(const List<CardProgress>& newCards) {
    for (const Ref<Object>& card : grid->items()) {
        card->setActive(false);    // the card is only destroyed at the end of the frame
        destroy(card);
    }
    std::map<std::pair<int, int>, int> counts;
    for (const CardProgress& card : newCards) ++counts[{card.index, card.levelCard}];
    covered_.clear();
    for (const auto& [card, copies] : counts) {
        Ref<SlotCard> shown = copy(cardTemplate, grid->object()).getBelow<SlotCard>();
        shown->FillCard(card.first, card.second, false, copies);
        covered_.push_back(shown);
    }
    std::ranges::sort(covered_, {}, [](const Ref<SlotCard>& card) { return std::pair(rarityOf(card), card->index); });
    title->setText(formatText(Localize::T("{0} new cards"), newCards.size()));
    close->setActive(false);
    constexpr float pause = 0.7f;
    nextTurn_ = gameTime() + pause;
    Tes2Menu::instance()->head->showNews(HeadPanel::cardNews);
}

bool ShowNewCardsDialog::turnNext() {
    if (covered_.empty()) return false;
    const Ref<SlotCard> card = covered_.front();
    covered_.erase(covered_.begin());
    const Ref<Object> tile = card->object().parent();
    card->startRoutine(turnOver(tile, [cover = Ref(tile->find("cover"))] { cover->setActive(false); }));
    (rarityOf(card) == cardsTypeRarity::Common ? findSound : rareSound)->play();
    return true;
}

void ShowNewCardsDialog::update() {
    if (gameTime() < nextTurn_) return;
    constexpr float pause = 0.3f, pauseBeforeTheRarest = 0.9f;
    if (!turnNext()) return close->setActive(true);
    const bool isSpecial = !covered_.empty() && rarityOf(covered_.front()) == cardsTypeRarity::Legendary;
    nextTurn_ = gameTime() + (isSpecial ? pauseBeforeTheRarest : pause);
}

void ShowNewCardsDialog::OnNext() {
    if (close->isActive()) return get<ModalChild>()->CloseOk();
    while (turnNext()) {
    }
}

}
