#include "game/ui/prices.h"

#include "engine/base/format.h"
#include "engine/ui/Image.h"
#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"

namespace tess {

void PriceButton::describe(Describe<PriceButton>& price) {
    price.field("gold", &PriceButton::gold)
        .field("tx", &PriceButton::tx)
        .field("text", &PriceButton::text)
        .property("isGold", &PriceButton::isGold, &PriceButton::setGold);
}

void PriceButton::setGold(bool inCoins) {
    ismoney = inCoins;
    if (gold) gold->setActive(inCoins);
    if (!tx) return;
    tx->object().setActive(!inCoins);
    if (!inCoins && Tess::SN) tx->setTexture(Tess::SN->moneyIcon);
}

void PriceButton::setValue(int coins) {
    if (ismoney) text->setText(inThousands(coins));
}

void PriceButton::setFi(const FastInventar& thing) {
    if (!ismoney && Tess::SN) text->setText(Tess::SN->MoneyNameItem(thing));
}

void RealPriceButton::describe(Describe<RealPriceButton>& price) {
    price.field("str", &RealPriceButton::str).field("gold", &RealPriceButton::gold).field("text", &RealPriceButton::text);
}

void RealPriceButton::start() {
    const bool hasIcon = Tess::SN && Tess::SN->hasMoneyIcon();
    if (hasIcon) gold->setTexture(Tess::SN->moneyIcon);
    gold->object().setActive(hasIcon);
}

void RealPriceButton::setValue(int amount) {
    std::string shown = inThousands(amount);
    if (Tess::SN && !Tess::SN->hasMoneyIcon()) shown += " " + Tess::SN->moneyName();
    text->setText(formatText(str, shown));
}

}
