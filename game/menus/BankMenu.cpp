#include "game/menus/BankMenu.h"

#include "engine/base/format.h"
#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"
#include "game/progress/OfferBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"

namespace tess {

namespace {

constexpr size_t amount = 1, bonus = 2, sum = 3;    // indexes in a row of the exchange table

std::string coins(float number) { return inThousands(static_cast<int>(number)); }

// Coins of the package without the running offer; 0 without an offer.
float withoutOffer(size_t package) {
    return OfferBox::bank.contains(static_cast<int>(package)) ? Tess::GPS->exchangeSpec[package][sum] / 2 : 0;
}

}

void BankButton::describe(Describe<BankButton>& button) {
    button.field("money1", &BankButton::money1)
        .field("money2", &BankButton::money2)
        .field("moneyold", &BankButton::moneyold)
        .field("txBucks", &BankButton::txBucks)
        .field("unit", &BankButton::unit)
        .field("buy", &BankButton::buy);
}

void BankButton::show(int package, const std::string& sold, float usual) {
    txBucks->setSprite("coins_" + std::to_string(package + 1));
    const std::string name = Tess::SN->moneyName();
    const bool hasIcon = Tess::SN->hasMoneyIcon();
    money1->setText(Tess::SN->MoneyValueStr(package) + (hasIcon || name.empty() ? "" : " " + name));
    unit->object().setActive(hasIcon);
    if (hasIcon) unit->setTexture(Tess::SN->moneyIcon);
    money2->setText(sold);
    moneyold->setText(coins(usual));
    moneyold->object().setActive(usual > 0);
    buy->onClick = Delegate([this, package] { onBuy(package); });
}

void BankButton::onBuy(int package) {
    Tess::SN->ShowPayment(package, Tess::IS->owner(), "PaymentAnswer");
    Tess::SS->SendStat("monet" + std::to_string(package));
}

void BankMenu::describe(Describe<BankMenu>& bank) {
    bank.field("grid", &BankMenu::grid)
        .field("bankitem", &BankMenu::bankitem)
        .field("firstTwice", &BankMenu::firstTwice)
        .method("EventUpdatePlayerMoney", &BankMenu::FillBank)
        .method("PricesReady", &BankMenu::FillBank);
}

void BankMenu::FillBank() {
    if (!Tess::GPS || !Tess::SN) return;
    const auto& packages = Tess::GPS->exchangeSpec;
    while (buttons.size() < packages.size()) buttons.push_back(copy(bankitem, grid->object()).get<BankButton>());
    for (size_t i = 0; i < buttons.size(); ++i) {
        const size_t package = buttons.size() - 1 - i;
        const auto& row = packages[package];
        const float usual = withoutOffer(package) > 0 ? withoutOffer(package) : row[bonus] > 0 ? row[amount] : 0;
        buttons[i]->show(static_cast<int>(package), coins(row[sum]), usual);
    }
    if (firstTwice) firstTwice->setActive(Tess::GPS->playerVoices < 1);
}

void BankDialog::describe(Describe<BankDialog>& bank) {
    bank.field("buttons", &BankDialog::buttons)
        .field("firstTwice", &BankDialog::firstTwice)
        .method("EventUpdatePlayerMoney", &BankDialog::EventUpdatePlayerMoney)
        .method("PricesReady", &BankDialog::EventUpdatePlayerMoney);
}

void BankDialog::EventUpdatePlayerMoney() {
    if (!Tess::GPS || !Tess::SN) return;
    for (size_t i = 0; i < buttons.size(); ++i) {
        const size_t package = buttons.size() - 1 - i;
        const auto& row = Tess::GPS->exchangeSpec[package];
        const std::string sold = coins(row[amount]) + (row[bonus] > 0 ? " + " + coins(row[bonus]) : "");
        buttons[i]->show(static_cast<int>(package), sold, withoutOffer(package));
    }
    firstTwice->setActive(Tess::GPS->playerVoices < 1);
}

}
