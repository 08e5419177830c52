#pragma once

#include "services/gameserver/Account.h"

namespace tess {

// The service through which players pay with real money. The game server asks it for the paid orders of an account and books
// each order once. All calls run within the transaction of a request.
class PaymentService {
public:
    struct Order {
        std::string id;
        std::string product;    // "300.gold.coins", "7.pack", "1.vip"
    };

    virtual ~PaymentService() = default;
    virtual std::string price(double amount) const = 0;                                   // the price as players read it
    virtual bool begin(int64_t account, const std::string& product, int64_t time) = 0;    // false when the order is refused
    virtual std::vector<Order> paid(int64_t account, int64_t time) = 0;                   // all paid orders of the account
    // True while a payment for this product, or for any product, is under way. Failed payments don't count.
    virtual bool isAwaited(int64_t account, int64_t time, const std::string& product = "") = 0;
};

// Accepts every order without charging anybody. `delay` makes the payments arrive late.
class TrialPayments final : public PaymentService {
public:
    explicit TrialPayments(Database& database) : database_(database) {}
    int64_t delay = 0;    // seconds
    bool refuses = false;

    std::string price(double amount) const override;
    bool begin(int64_t account, const std::string& product, int64_t time) override;
    std::vector<Order> paid(int64_t account, int64_t time) override;
    bool isAwaited(int64_t account, int64_t time, const std::string& product) override;

private:
    Database& database_;
};

// The products that are sold for real money, with their prices.
std::vector<std::pair<std::string, double>> products(const Catalogue& catalogue);

// Doubles the coins in a row of the bank such as "29;300;0", for an offer.
std::string doubled(const std::string& row);

// Turns the price in such a row from cents into dollars.
std::string inDollars(const std::string& row);

// The product that a network sells as `what`: "29" of its money, "gold300", "item7" or "vip1". Empty for unknown ones.
std::string productOf(const Catalogue& catalogue, const std::string& what, int64_t time);

// Books an order and gives its goods to the account. False when the order is already booked.
bool bookOrder(Account& account, const Catalogue& catalogue, const PaymentService::Order& order, int64_t time);
// Books and delivers all paid orders that weren't booked before.
void bookPayments(Account& account, const Catalogue& catalogue, PaymentService& service, int64_t time);

}
