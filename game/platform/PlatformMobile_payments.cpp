/*
 * Sells coins, packs and VIP through the store of the device. A product's name ties the steps
 * together: it is built from a number, given to the store for prices and purchases, and comes back
 * in paid. InitPayments has to run before payments can be reported, as it hands the store the
 * callback for them. The purchase methods note who asked, and paid uses that note to choose who
 * gets the message.
 */
#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/platform/PlatformMobile.h"
#include "game/progress/OfferBox.h"
#include "game/progress/PackBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/pictures.h"

// Products for real money: "300.gold.coins", "300.gold.offer" during an offer, "7.pack" and "1.vip".
namespace tess {

namespace {

// Takes the amount from the second column of the exchange table: 300 gives "300.gold.coins", or
// "300.gold.offer" while the package is on offer. A number outside the table gives an empty name.
std::string bankProduct(int package) {
    const auto& packages = Tess::GPS->exchangeSpec;
    if (package < 0 || static_cast<size_t>(package) >= packages.size()) return {};
    const int amount = static_cast<int>(packages[static_cast<size_t>(package)][1]);
    return std::to_string(amount) + (OfferBox::bank.contains(package) ? ".gold.offer" : ".gold.coins");
}
std::string packProduct(const PackInfo& pack) { return std::to_string(pack.id) + ".pack"; }
std::string vipProduct(int tariff) { return std::to_string(tariff) + ".vip"; }

void tellDelivered(const std::string& what) {
    SystemMessages::tellInMenu(formatText(Localize::T("Paid and delivered: {0}"), what));
}

// Packages of coins come first, then packs, then VIP.
std::vector<std::string> products() {
    std::vector<std::string> list;
    for (int package = 0; package < std::ssize(Tess::GPS->exchangeSpec); ++package) list.push_back(bankProduct(package));
    for (const PackInfo& pack : PackBox::list(false)) list.push_back(packProduct(pack));
    for (int tariff = 0; tariff < std::ssize(Tess::GPS->vipPrice); ++tariff) list.push_back(vipProduct(tariff));
    return list;
}

}

std::optional<std::string> PlatformMobile::priceOf(const std::string& product) const {
    // The list is made anew for each question, because an offer changes the names of the coin
    // products.
    store->setProducts(products());
    return store->price(product);
}

std::string PlatformMobile::MoneyValueStr(int package) const { return priceOf(bankProduct(package)).value_or("?"); }
std::string PlatformMobile::MoneyNameItem(const FastInventar& item) const {
    return priceOf(packProduct(PackBox::FindPackOfItem(item))).value_or("?");
}
std::string PlatformMobile::MoneyNameFor(const std::string& kind, int number) const {
    // Any kind other than "vip" has no product here and gets the fallback text.
    return (kind == "vip" ? priceOf(vipProduct(number)) : std::nullopt).value_or("0 USD");
}
std::optional<std::string> PlatformMobile::MoneyNameForPack(const PackInfo& pack) const {
    return priceOf(packProduct(pack));
}

void PlatformMobile::InitPayments() {
    auto isReady = [this] {
        isPriceReady_ = true;
        Tess::SendSceneMessage("PricesReady");
    };
    // The store has to know the products before it starts.
    store->setProducts(products());
    store->start(isReady, [this](const std::string& product) { paid(product); });
}

void PlatformMobile::ShowPayment(int package, const Ref<Object>& go, Name method) {
    const std::string product = bankProduct(package);
    // Noted before the purchase, so that the buyer is found even if the store answers during the
    // call. A second order of the same product replaces the first buyer.
    buyers_[product] = {go, method};
    store->buy(product);
}

void PlatformMobile::BuyVIP(int tariff, const Ref<Object>& go, Name method) {
    buyers_[vipProduct(tariff)] = {go, method};
    store->buy(vipProduct(tariff));
    Tess::SS->SendStat("BuyVIP" + std::to_string(tariff));
}

void PlatformMobile::BuyPack(const PackInfo& pack) {
    // Packs note their number instead of a buyer. This makes paid report them to the inventory,
    // and tellOfPack show the dialog.
    ordered_.insert(pack.id);
    store->buy(packProduct(pack));
    Tess::SS->SendStat("Pack" + std::to_string(pack.id));
}

// A dialog shows a pack that was ordered in this run. A pack of an earlier run gets only a line, which interrupts nothing.
void PlatformMobile::tellOfPack(const PackInfo& pack) {
    // Erasing the number also uses up the order, so the same pack arriving again without a new
    // order gets only the line.
    if (ordered_.erase(pack.id)) return PackBox::noteArrival(pack);
    std::string names;
    for (const FastInventar& thing : pack.items) {
        // Things without a name are left out, and no stray comma remains for them.
        if (const std::string name = nameOf(thing); !name.empty()) names += (names.empty() ? "" : ", ") + name;
    }
    tellDelivered(names);
}

// The inventory takes products that were paid in an earlier run.
void PlatformMobile::paid(const std::string& product) {
    ++Tess::GPS->playerVoices;
    // Extracting removes the buyer, so one order is answered once. The node is empty when nobody
    // ordered the product in this run.
    auto buyer = buyers_.extract(product);
    const bool isPack = product.ends_with(".pack"), isVip = product.ends_with(".vip");
    for (const PackInfo& pack : PackBox::packs) {
        if (packProduct(pack) != product) continue;
        tellOfPack(pack);
        PackBox::noteStarterBought(pack);
    }
    // The object may be gone by now; the payment then falls through to the inventory. A living
    // buyer gets the message alone, without the line below.
    if (buyer && buyer.mapped().first) return void(buyer.mapped().first->send(buyer.mapped().second));
    // Packs are skipped because tellOfPack has already announced them.
    if (!isPack) tellDelivered(Localize::T(isVip ? "VIP" : "Coins"));
    Tess::IS->owner()->send(isPack ? "PackAnswer" : isVip ? "BuyVIPDone" : "PaymentAnswer");
}

}
