#pragma once

#include "engine/scene/Component.h"
#include "game/platform/Store.h"

#include <map>
#include <set>

namespace tess {

// The trial shop of the game server. It charges nobody, and tells so before each purchase. Other servers have no trial shop.
class TrialStore final : public Store {
public:
    explicit TrialStore(Component& owner) : owner_(owner) {}
    void setProducts(const std::vector<std::string>& products) override { products_ = products; }
    void start(std::function<void()> ready, std::function<void(const std::string& product)> paid) override;
    std::optional<std::string> price(const std::string& product) const override;
    void buy(const std::string& product) override;

private:
    void order(const std::string& product);
    Routine lookForPayments();
    void takePayments(const std::string& answer);

    Component& owner_;
    std::vector<std::string> products_;
    std::map<std::string, std::string> prices_;    // of everything that the server sells
    std::function<void(const std::string& product)> paid_;
    std::set<std::string> seen_;    // orders that were already reported
    // Products whose fate the player hasn't read yet; true once the server has taken the order.
    std::map<std::string, bool> ordered_;
    bool isAwaited_ = false;       // the server says that a payment is under way
    bool tellsWaiting_ = false;    // the player has read so
};

}
