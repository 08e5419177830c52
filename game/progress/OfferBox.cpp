/*
 * Reads the promotions of the login reply and works out prices from them. An offer writes its
 * effects into the shared maps of `OfferBox` while it is parsed, so `readOffers` empties these
 * maps first and puts the old ones back when an entry throws. `price` takes the factor from the
 * maps, but asks the offers themselves whether they still run and contain the thing.
 */
#include "game/progress/OfferBox.h"

#include "engine/base/Json.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/server/GameParamsScript.h"
#include "game/server/login.h"
#include "services/gameserver/protocol.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace tess {

namespace {

// Shared pointers let an offer that `find` handed out outlive the list it came from.
List<std::shared_ptr<const Offer>> offers;

// An unknown kind throws, which makes `readOffers` reject the whole list.
std::shared_ptr<Offer> make(int type) {
    switch (type) {
    case 0: return std::make_shared<Offer>();
    case 1: return std::make_shared<OfferDiscount>();
    case 2: return std::make_shared<OfferBank>();
    case 3: return std::make_shared<OfferDrop>();
    default: throw std::invalid_argument("there is no offer of kind " + std::to_string(type));
    }
}

std::shared_ptr<const Offer> read(const Json& json) {
    std::shared_ptr<Offer> offer = make(DataUtils::ParseInt(json["type"].text()));
    offer->type = DataUtils::ParseInt(json["type"].text());
    offer->expire = DateTime::parse(json["expire"].text());
    // Rounded down, and negative for an offer that is over. The limits of ±2e9 fit into an int,
    // whereas converting a larger double would be undefined.
    offer->expireSeconds =
        static_cast<int>(std::clamp(std::floor(offer->expire.secondsSince(DateTime::utcNow())), -2e9, 2e9));
    // An offer without parameters is listed, but leaves the maps as they are.
    if (const Json& parameters = json["params"]; !parameters.isNull()) offer->parse(parameters.text());
    return offer;
}

// Reads the whole list, or changes nothing when the list has a mistake.
void readOffers(const Json& list) {
    auto before = std::tuple(OfferBox::weapons, OfferBox::items, OfferBox::bank, OfferBox::special);
    for (auto* map : {&OfferBox::weapons, &OfferBox::items, &OfferBox::bank}) map->clear();
    OfferBox::special.clear();
    try {
        List<std::shared_ptr<const Offer>> now;
        for (const Json& offer : list) now.push_back(read(offer));
        offers = std::move(now);
    } catch (...) {
        std::tie(OfferBox::weapons, OfferBox::items, OfferBox::bank, OfferBox::special) = std::move(before);
        throw;
    }
}

const LoginPart part("offer", &readOffers);

}

void OfferDiscount::parse(const std::string& things) {
    constexpr float half = 0.5f;
    for (std::string_view thing : StringExtensions::Pieces(things, ',')) {
        // For "w12=0.7" `end` is 3, which gives number 12 and factor 0.7. In "i3" there is no '=',
        // so `end` is the length 2, the number is 3 and the price is halved.
        const size_t end = std::min(thing.find('='), thing.size());
        const int number = DataUtils::ParseInt(thing.substr(0, end).substr(std::min<size_t>(end, 1)));
        const float factor = end < thing.size() ? TryConvert::ToFloat(thing.substr(end + 1)) : half;
        const bool isWeapon = thing[0] == 'w';
        if (!isWeapon && thing[0] != 'i') continue;
        (isWeapon ? OfferBox::weapons : OfferBox::items)[number] = factor;
        list.push_back({isWeapon ? InventarType::weapons : InventarType::items, number});
    }
}

void OfferBank::parse(const std::string& packages) {
    for (std::string_view package : StringExtensions::Pieces(packages, ',')) {
        // Skips the letter, so "b3" gives 3. The minimum keeps `substr` from throwing for an empty
        // piece.
        list.push_back(DataUtils::ParseInt(package.substr(std::min<size_t>(package.size(), 1))));
        OfferBox::bank[list.back()] = 1;
    }
}

void OfferDrop::parse(const std::string&) { OfferBox::special["drop"] = 2; }

const List<std::shared_ptr<const Offer>>& OfferBox::list() { return offers; }

// Anything that isn't a weapon is priced as an item, so the thing must be one of the two and its
// number must be in the table.
int OfferBox::price(const FastInventar& thing) {
    const auto number = static_cast<size_t>(thing.Num);
    const bool isWeapon = thing.is(InventarType::weapons);
    const int full = isWeapon ? Tess::GPS->weaponsPrice1[number] : Tess::GPS->inventarItemPrice1[number].price();
    for (const auto& offer : offers) {
        // The maps keep a factor after its offer has ended, so the time is compared again at each
        // call.
        const auto* discount = dynamic_cast<const OfferDiscount*>(offer.get());
        if (discount && discount->expire > DateTime::utcNow() && discount->list.contains(thing))
            return protocol::reduced(full, (isWeapon ? weapons : items)[thing.Num]);
    }
    return full;
}

}
