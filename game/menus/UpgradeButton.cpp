#include "game/menus/UpgradeButton.h"

#include "engine/base/format.h"
#include "engine/ui/Tween.h"
#include "game/core/Localize.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

void UpgradeButton::describe(Describe<UpgradeButton>& button) {
    button.field("label", &UpgradeButton::label).field("coin", &UpgradeButton::coin).field("text", &UpgradeButton::text);
}

void UpgradeButton::offer(int price, bool isUsable) {
    price_ = price;
    get<Button>()->setEnabled(isUsable);
    ShowPrice(false);
}

void UpgradeButton::ShowPrice(bool show) {
    showPrice_ = show;
    coin->setActive(show);
    label->setText(show ? inThousands(price_) : text.empty() ? Localize::ui_Upgrade : Localize::T(text));
    if (!show) {
        if (Ref<TweenScale> pulse = get<TweenScale>()) pulse->setAndStop(Vector3(1));
        return;
    }
    constexpr float second = 0.45f, larger = 1.04f;
    TweenScale::begin(object(), second, {larger, larger, 1}).repeat = Repeat::pingPong;
}

bool UpgradeButton::isConfirmed() {
    if (!showPrice_) {
        ShowPrice(true);
        return false;
    }
    ShowPrice(false);
    return Tes2Menu::CanPay(price_);
}

}
