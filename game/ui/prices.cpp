#include "game/ui/prices.h"

#include "engine/base/format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"
#include "game/server/ServerScript.h"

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

void PriceButton::setText(const std::string& price) {
    if (waits_)
        price_ = price;    // shown after the answer
    else
        text->setText(price);
}

void PriceButton::setValue(int coins) {
    if (ismoney) setText(inThousands(coins));
}

void PriceButton::setFi(const FastInventar& thing) {
    if (!ismoney && Tess::SN) setText(Tess::SN->MoneyNameItem(thing));
}

void PriceButton::update() {
    const bool waits = !wish_.empty() && Tess::SS->isAwaited(wish_);
    if (waits == waits_) return;
    waits_ = waits;
    get<Button>()->setEnabled(!waits);
    if (waits) price_ = text->text();
    text->setText(waits ? Localize::T("Wait…") : price_);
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
