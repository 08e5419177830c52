#pragma once

#include "engine/base/List.h"
#include "engine/base/WallClock.h"
#include "game/catalogue/FastInventar.h"

#include <map>
#include <memory>
#include <string>

namespace tess {

// A promotion that runs for a limited time.
struct Offer {
    virtual ~Offer() = default;
    virtual void parse(const std::string&) {}
    int type = 0;             // selects the dialog that announces the offer
    DateTime expire;          // UTC
    int expireSeconds = 0;    // seconds that were left at the login
};

struct OfferDiscount : Offer {
    void parse(const std::string& things) override;    // "w12=0.7,i3": 0.7 of the price, half the price
    List<FastInventar> list;
};

struct OfferBank : Offer {
    void parse(const std::string& packages) override;    // "b1,b3": packages of the bank
    List<int> list;
};

struct OfferDrop : Offer {    // battles pay twice as much
    void parse(const std::string&) override;
};

// The current offers, as the login reply lists them.
class OfferBox {
public:
    static const List<std::shared_ptr<const Offer>>& list();
    template<class T>
    static std::shared_ptr<const T> find() {
        for (const auto& offer : list()) {
            if (auto found = std::dynamic_pointer_cast<const T>(offer)) return found;
        }
        return {};
    }

    // The current price of a weapon or an item, in the kind of money that it is sold for.
    static int price(const FastInventar& thing);

    // Effects of the offers by number: factors for the prices of weapons and items, and packages of the bank that cost less.
    static inline std::map<int, float> weapons, items, bank;
    static inline std::map<std::string, int> special;    // "drop" is the factor for what battles pay
};

}
