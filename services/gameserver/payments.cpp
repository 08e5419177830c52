#include "services/gameserver/payments.h"

#include "services/gameserver/operations.h"

#include <algorithm>
#include <sstream>

namespace tess {

namespace {

constexpr std::string_view offerSuffix = ".gold.offer";

struct Package {
    double price = 0;
    int64_t amount = 0, bonus = 0;
};

// Reads a row of the bank, such as "29;300;0".
Package readPackage(const Json& row) {
    const std::string text = row.text();
    const size_t first = text.find(';'), second = text.find(';', first + 1);
    return {std::stod(text.substr(0, first)), wholeNumber(text.substr(first + 1, second - first - 1)).value(),
            wholeNumber(text.substr(second + 1)).value()};
}

// The packages of coins that an account has paid for, with the one that is being delivered.
int64_t packagesOf(const Account& account) {
    constexpr Sql count = "SELECT count(*) FROM payments WHERE account = ?1 AND product LIKE '%.gold.%'";
    return *account.database().number(count, account.id());
}

void deliver(Account& account, const Catalogue& catalogue, const std::string& product, int64_t time) {
    const size_t dot = product.find('.');
    const int64_t number = wholeNumber(product.substr(0, dot)).value();
    const std::string_view kind = std::string_view(product).substr(dot);
    if (kind == ".pack") return givePack(account, catalogue, number);
    if (kind == ".vip") return extendVip(account, number, time);
    const int64_t first = packagesOf(account) == 1 ? 2 : 1;    // the first one brings twice as many
    for (const Json& row : catalogue["bank"]) {
        const Package package = readPackage(row);
        const int64_t times = kind == offerSuffix ? 2 * first : first;
        if (package.amount == number) return account.earn(times * (package.amount + package.bonus));
    }
}

// True for a pack whose unique things the player owns already. Packs without unique things are always worth buying.
bool holdsNothingNew(const Account& account, const Catalogue& catalogue, const std::string& product) {
    if (!product.ends_with(".pack")) return false;
    const std::string id = product.substr(0, product.find('.'));
    const Json& packs = catalogue["packs"];
    const auto pack = std::ranges::find(packs, id, [](const Json& one) { return one["id"].text(); });
    std::istringstream things(pack == packs.end() ? "" : (*pack)["value"].text());
    bool hasUnique = false;
    for (std::string code, count; std::getline(things, code, ';') && std::getline(things, count, ';');) {
        if (code[0] == '$' || code[0] == static_cast<char>(Goods::items)) continue;
        const auto kind = static_cast<Goods>(code[0]);
        const int64_t number = wholeNumber(std::string_view(code).substr(1)).value();
        const bool isRented = account.get(kind, number) > forEver;
        if (isRented || !owns(account, catalogue, kind, number)) return false;
        hasUnique = true;
    }
    return hasUnique;
}
}

std::vector<std::pair<std::string, double>> products(const Catalogue& catalogue) {
    std::vector<std::pair<std::string, double>> list;
    for (const Json& row : catalogue["bank"]) {
        const Package package = readPackage(row);
        for (const char* kind : {".gold.coins", ".gold.offer"})
            list.emplace_back(std::to_string(package.amount) + kind, package.price);
    }
    for (const Json& pack : catalogue["packs"]) list.emplace_back(pack["id"].text() + ".pack", pack["price"].as<double>());
    for (size_t i = 0; i < std::size(protocol::vipPrices); ++i)
        list.emplace_back(std::to_string(i) + ".vip", protocol::vipPrices[i]);
    return list;
}

std::string doubled(const std::string& row) {
    const Package package = readPackage(row);
    return row.substr(0, row.rfind(';') + 1) + std::to_string(package.amount + 2 * package.bonus);
}

std::string inDollars(const std::string& row) {
    char price[32];
    std::snprintf(price, sizeof price, "%.2f", readPackage(row).price / 100);
    return price + row.substr(row.find(';'));
}

bool bookOrder(Account& account, const Catalogue& catalogue, const PaymentService::Order& order, int64_t time) {
    if (!account.bookPayment(order.id, order.product)) return false;
    deliver(account, catalogue, order.product, time);
    account.set(Entry::payments, account.get(Entry::payments) + 1);
    return true;
}

void bookPayments(Account& account, const Catalogue& catalogue, PaymentService& service, int64_t time) {
    for (const PaymentService::Order& order : service.paid(account.id(), time)) bookOrder(account, catalogue, order, time);
}

std::string TrialPayments::price(double amount) const {
    char text[32];
    std::snprintf(text, sizeof text, "$%.2f", amount / 100);
    return text;
}

bool TrialPayments::begin(int64_t account, const std::string& product, int64_t time) {
    if (refuses) return false;
    database_.run("INSERT INTO trialOrders (account, product, paidAt) VALUES (?1, ?2, ?3)", account, product, time + delay);
    return true;
}

std::vector<PaymentService::Order> TrialPayments::paid(int64_t account, int64_t time) {
    std::vector<Order> orders;
    auto rows = database_.query("SELECT id, product FROM trialOrders WHERE account = ?1 AND paidAt <= ?2", account, time);
    while (rows.next()) orders.push_back({"trial " + std::to_string(rows.number(0)), rows.text(1)});
    return orders;
}

bool TrialPayments::isAwaited(int64_t account, int64_t time, const std::string& product) {
    return database_
        .number("SELECT id FROM trialOrders WHERE account = ?1 AND paidAt > ?2 AND ?3 IN (product, '') LIMIT 1", account,
                time, product)
        .has_value();
}

namespace {

bool isOnOffer(const Catalogue& catalogue, const std::string& product, int64_t time) {
    const Json& bank = catalogue["bank"];
    return std::ranges::any_of(catalogue.offered(Catalogue::Offer::bank, time), [&](const std::string& code) {
        const auto row = wholeNumber(std::string_view(code).substr(1)).value_or(-1);
        return row >= 0 && row < static_cast<int64_t>(bank.size()) &&
               product == std::to_string(readPackage(bank[static_cast<size_t>(row)]).amount) + std::string(offerSuffix);
    });
}

}

std::string productOf(const Catalogue& catalogue, const std::string& what, int64_t time) {
    std::string product;
    if (what.starts_with("item")) product = what.substr(4) + ".pack";
    if (what.starts_with("vip")) product = what.substr(3) + ".vip";
    for (const Json& row : catalogue["bank"]) {
        const Package package = readPackage(row);
        const std::string amount = std::to_string(package.amount), offer = amount + std::string(offerSuffix);
        const bool isTwice = isOnOffer(catalogue, offer, time);
        const int64_t coins = (isTwice ? 2 : 1) * (package.amount + package.bonus);
        if (what == std::to_string(static_cast<int64_t>(package.price)) || what == "gold" + std::to_string(coins))
            product = isTwice ? offer : amount + ".gold.coins";
    }
    const auto known = products(catalogue);
    return std::ranges::any_of(known, [&](const auto& one) { return one.first == product; }) ? product : "";
}

// Requests

// Answers {"trial": true, "prices": {"7.pack": "$0.99"}}, or "0" when payments aren't possible.
std::string tellStore(Call& call) {
    if (!call.payments) return "0";
    std::vector<Json::Member> prices;
    for (const auto& [product, amount] : products(call.catalogue))
        prices.emplace_back(product, call.payments->price(amount));
    return Json::object({{"trial", true}, {"prices", Json::object(std::move(prices))}}).write();
}

// Answers "2" when the player owns the product already, or its payment is still under way.
std::string buyInStore(Call& call, const std::string& product) {
    const auto known = products(call.catalogue);
    const bool isKnown = std::ranges::any_of(known, [&](const auto& one) { return one.first == product; });
    const bool isOver = product.ends_with(offerSuffix) && !isOnOffer(call.catalogue, product, call.time);
    if (!call.payments || !isKnown || isOver) return "0";
    bookPayments(call.account, call.catalogue, *call.payments, call.time);
    const bool isPack = product.ends_with(".pack");
    if (holdsNothingNew(call.account, call.catalogue, product) ||
        (isPack && call.payments->isAwaited(call.account.id(), call.time, product)))
        return "2";
    return call.payments->begin(call.account.id(), product, call.time) ? "1" : "0";
}

// Answers {"paid": [["trial 5", "7.pack"]], "more": false}. "paid" lists delivered orders until the game reports that the
// player has seen them. "more" tells whether other payments are still under way.
std::string tellPayments(Call& call) {
    if (call.payments) bookPayments(call.account, call.catalogue, *call.payments, call.time);
    std::vector<Json> list;
    for (const auto& [order, product] : call.account.unseenPayments()) list.push_back(Json::array(order, product));
    return Json::object(
               {{"paid", Json(list)}, {"more", call.payments && call.payments->isAwaited(call.account.id(), call.time)}})
        .write();
}

std::string finishPayment(Call& call, const std::string& order) {
    call.account.finishPayment(order);
    return "1";
}

}
