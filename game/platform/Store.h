#pragma once

#include <functional>
#include <optional>
#include <string>

namespace tess {

// The store of a device, for real money. It reports payments to the game server, which books them.
class Store {
public:
    virtual ~Store() = default;
    // `ready` comes when the prices are known or there are none, `paid` for each purchase that the game server has booked and
    // the player hasn't seen, also one from an earlier run.
    virtual void start(std::function<void()> ready, std::function<void(const std::string& product)> paid) = 0;
    virtual std::optional<std::string> price(const std::string& product) const = 0;
    virtual void buy(const std::string& product) = 0;
};

}
