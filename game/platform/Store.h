#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace tess {

// The device's store for real money. It reports payments to the game server, which books them.
class Store {
public:
    virtual ~Store() = default;
    // Names all products that the game sells now. The store knows the prices of these only. Called before start(), and again
    // before a price is asked for, since the list changes with what the player owns.
    virtual void setProducts(const std::vector<std::string>& products) = 0;
    // `ready` is called when the prices are known, or when there are none. `paid` is called for each purchase that the game
    // server has booked and the player hasn't seen yet, including those of earlier runs.
    virtual void start(std::function<void()> ready, std::function<void(const std::string& product)> paid) = 0;
    virtual std::optional<std::string> price(const std::string& product) const = 0;
    virtual void buy(const std::string& product) = 0;
};

}
