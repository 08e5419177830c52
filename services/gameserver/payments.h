#pragma once

#include "services/gameserver/Account.h"

namespace tess {

// Where players pay with real money. The game server asks what an account has paid and books each order once, however often
// it is told of it. All of it runs within the transaction of a request.
class PaymentService {
public:
    struct Order {
        std::string id;
        std::string product;    // "300.gold.coins", "7.pack", "1.vip"
    };

    virtual ~PaymentService() = default;
    virtual std::string price(double amount) const = 0;                                   // as players read it
    virtual bool begin(int64_t account, const std::string& product, int64_t time) = 0;    // false when it is refused
    virtual std::vector<Order> paid(int64_t account, int64_t time) = 0;                   // since ever
    // Something is still being paid: this product, or any. A payment that has failed is no longer awaited.
    virtual bool isAwaited(int64_t account, int64_t time, const std::string& product = "") = 0;
};

// Takes every order and charges nobody. An order may be paid late.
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

// What is sold for real money, and what it costs.
std::vector<std::pair<std::string, double>> products(const Catalogue& catalogue);

// A row of the bank, "29;300;0", as it is while an offer doubles its coins.
std::string doubled(const std::string& row);

// What a network sells as "29" of its money, as "gold300", "item7" or "vip1"; empty when there is no such thing.
std::string productOf(const Catalogue& catalogue, const std::string& what, int64_t time);

// Books an order and gives the account what it has paid for; false when that was done before.
bool bookOrder(Account& account, const Catalogue& catalogue, const PaymentService::Order& order, int64_t time);
// Gives the account what it has paid and not got yet.
void bookPayments(Account& account, const Catalogue& catalogue, PaymentService& service, int64_t time);

}
