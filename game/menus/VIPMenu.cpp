#include "game/menus/VIPMenu.h"

#include "engine/base/Clock.h"
#include "engine/base/format.h"
#include "engine/base/utf8.h"
#include "engine/ui/Button.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/ModalChild.h"

#include <algorithm>
#include <cmath>

namespace tess {

void VIPMenu::describe(Describe<VIPMenu>& menu) {
    menu.field("label", &VIPMenu::label)
        .field("expireLabel", &VIPMenu::expireLabel)
        .field("activate", &VIPMenu::activate)
        .field("vipactive", &VIPMenu::vipactive)
        .field("buttons", &VIPMenu::buttons)
        .method("onBuyClick", &VIPMenu::onBuyClick)
        .method("EventBuyVIPDone", &VIPMenu::EventBuyVIPDone)
        .method("PricesReady", &VIPMenu::EventBuyVIPDone);
}

std::string VIPMenu::tariffName(size_t tariff) {
    const std::string names[] = {Localize::is_one_day, Localize::is_one_week, Localize::is_one_mounth};
    return names[tariff];
}

std::string VIPMenu::ExpriteTime(float end) {
    constexpr float forEver = 1, hour = 3600, day = 24 * hour;
    if (end == forEver) return "";
    const float left = std::max(end - gameTime(), 0.f), days = std::ceil(left / day);
    if (days > 30) return Localize::is_unlimit;
    if (days > 1) return Localize::is_time_left + formatText(Localize::is_days_left, static_cast<int>(days));
    const int minutes = static_cast<int>(left / 60);
    return Localize::is_time_left + formatText(Localize::is_hours_left, minutes / 60, minutes % 60);
}

void VIPMenu::EventBuyVIPDone() {
    if (!Tess::GPS || !Tess::SN) return;
    const bool isVip = Tess::GPS->isVIP();
    label->setText(formatText(Localize::vip_info, Tess::GPS->vipBonus));
    activate->setActive(!isVip);
    vipactive->setActive(isVip);
    expireLabel->setText(ExpriteTime(Tess::GPS->vipEnd));
    for (size_t i = 0; i < buttons.size(); ++i) {
        const std::string price = Tess::SN->MoneyNameFor("vip", static_cast<int>(i));
        buttons[i]->object().setActive(!price.empty());    // hidden on platforms that don't sell VIP
        buttons[i]->object().getBelow<Label>(true)->setText(upperCase(tariffName(i)) + " - " + price);
    }
}

void VIPMenu::onBuyClick() {
    const auto pressed = std::ranges::find(buttons, Button::current);
    if (pressed == buttons.end()) return;
    get<ModalChild>()->CloseOk();
    Tess::SN->BuyVIP(static_cast<int>(pressed - buttons.begin()), Tess::IS->owner(), "BuyVIPDone");
}

void RentVIPDialog::describe(Describe<RentVIPDialog>&) {}

void RentVIPDialog::enabled() {
    if (Tess::GPS) showPrices();
}

int RentVIPDialog::priceOf(size_t tariff) const {
    const List<int>& price = Tess::GPS->vipPrice[tariff];
    return price[0] != 0 ? price[0] : price[1];
}

std::string RentVIPDialog::wish(size_t tariff) const { return wishFor("vip", static_cast<int>(tariff)); }

void RentVIPDialog::buy(int tariff) { Tess::SS->BuyVIP(tariff); }

}
