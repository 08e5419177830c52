#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace tess {

// An amount with a mark that tells two kinds of money apart. Of things for sale the marked ones cost the platform's money;
// the price table of weapon upgrades marks those in coins.
class PriceValue {
public:
    PriceValue(int price = 0) : PriceValue(price, false) {}
    PriceValue(int price, bool gold) : _prc(static_cast<uint32_t>(price) << 1 | (gold ? 1 : 0)) {}

    int price() const { return static_cast<int>(_prc >> 1); }
    bool isGold() const { return _prc & 1; }
    operator int() const { return price(); }

    std::string ToString() const { return std::to_string(price()); }
    static PriceValue Parse(std::string_view text);    // "150", with the mark "150g"; throws std::invalid_argument

private:
    uint32_t _prc;
};

}
