#include "game/menus/SellTabCards.h"

#include "engine/base/format.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"

#include <cmath>

namespace tess {

void SellTabCards::describe(Describe<SellTabCards>& tab) {
    tab.field("upCount", &SellTabCards::upCount)
        .field("downCount", &SellTabCards::downCount)
        .field("sellBt", &SellTabCards::sellBt)
        .field("countScroll", &SellTabCards::countScroll)
        .field("countSellLabel", &SellTabCards::countSellLabel)
        .field("price", &SellTabCards::price)
        .method("onSlider", &SellTabCards::onSlider)
        .method("OnClickMore", &SellTabCards::OnClickMore)
        .method("OnClickLess", &SellTabCards::OnClickLess)
        .method("OnClickSell", &SellTabCards::OnClickSell);
}

void SellTabCards::chosen(const CardProgress& card) {
    countAll = card ? Tess::GPS->CardCount(card.index, card.levelCard) : 0;
    UpdateText(1);
}

void SellTabCards::UpdateText(int count) {
    _changing = true;
    countForSell = std::clamp(count, 1, std::max(countAll, 1));
    const bool isChoice = countAll > 1;
    upCount->setEnabled(countForSell < countAll);
    downCount->setEnabled(countForSell > 1);
    sellBt->setEnabled(countAll > 0 && !isAwaited("sell", selectedCard->card()));
    countSellLabel->setText(countAll > 0 ? std::to_string(countForSell) : "");
    countScroll->object().setActive(isChoice);
    countScroll->setValue(isChoice ? static_cast<float>(countForSell - 1) / static_cast<float>(countAll - 1) : 0);
    const CardProgress card = selectedCard->card();
    price->setText(card ? inThousands(countForSell * cardRules::price(Tess::GPS->CardRule(card))) : "");
    _changing = false;
}

void SellTabCards::onSlider() {
    if (!_changing)
        UpdateText(static_cast<int>(std::nearbyint(countScroll->value() * static_cast<float>(countAll - 1))) + 1);
}

void SellTabCards::OnClickSell() {
    Tess::GPS->SellCard(selectedCard->card(), countForSell,
                        {*this, [this](bool done, const CardProgress&) {
                             if (!done) tellRefusal();
                             const CardProgress card = selectedCard->card();
                             OnInvalidate(false);
                             choose(Tess::GPS->CardCount(card.index, card.levelCard) > 0 ? card : CardProgress());
                         }});
    sellBt->setEnabled(false);
}

}
