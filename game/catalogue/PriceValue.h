#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace tess {

// An amount of one of two kinds of money, told apart by a mark. For things in the shop the mark means the platform's money;
// in the price table of weapon upgrades the mark means coins.
class PriceValue {
public:
    PriceValue(int price = 0) : PriceValue(price, false) {}
    PriceValue(int price, bool gold) : _prc(static_cast<uint32_t>(price) << 1 | (gold ? 1 : 0)) {}

    int price() const { return static_cast<int>(_prc >> 1); }
    bool isGold() const { return _prc & 1; }
    operator int() const { return price(); }

    std::string ToString() const { return std::to_string(price()); }
    static PriceValue Parse(std::string_view text);    // "150", or "150g" with the mark; throws std::invalid_argument

private:
    uint32_t _prc;
};

}
