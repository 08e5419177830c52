#include "game/menus/BankMenu.h"

#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"
#include "game/progress/OfferBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"

namespace tess {

void BankButton::describe(Describe<BankButton>& button) {
    button.field("money1", &BankButton::money1)
        .field("money2", &BankButton::money2)
        .field("moneyold", &BankButton::moneyold)
        .field("txBucks", &BankButton::txBucks)
        .field("buy", &BankButton::buy);
}

void BankMenu::describe(Describe<BankMenu>& bank) {
    bank.field("grid", &BankMenu::grid)
        .field("bankitem", &BankMenu::bankitem)
        .field("firstTwice", &BankMenu::firstTwice)
        .method("EventUpdatePlayerMoney", &BankMenu::FillBank);
}

void BankMenu::FillBank() {
    if (!Tess::GPS || !Tess::SN) return;
    const auto& packages = Tess::GPS->exchangeSpec;
    while (buttons.size() < packages.size()) buttons.push_back(copy(bankitem, grid->object()).get<BankButton>());
    for (size_t i = 0; i < buttons.size(); ++i) {
        constexpr size_t amount = 1, sum = 3;
        const size_t row = buttons.size() - 1 - i;
        const auto package = static_cast<int>(row);
        const int credited = static_cast<int>(packages[row][sum]);
        const int usual = OfferBox::bank.contains(package) ? credited / 2 : static_cast<int>(packages[row][amount]);
        BankButton& button = *buttons[i];
        button.txBucks->setSprite("coins_" + std::to_string(package + 1));
        button.money1->setText(Tess::SN->MoneyValueStr(package));
        button.money2->setText(std::to_string(credited));
        button.moneyold->setText(std::to_string(usual));
        button.moneyold->object().setActive(usual != credited);
        button.buy->onClick = Delegate([this, package] { onBuy(package); });
    }
    if (firstTwice) firstTwice->setActive(Tess::GPS->playerVoices < 1);
}

void BankMenu::onBuy(int package) {
    Tess::SN->ShowPayment(package, Tess::IS->owner(), "PaymentAnswer");
    Tess::SS->SendStat("monet" + std::to_string(package));
}

}
