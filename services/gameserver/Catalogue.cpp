#include "services/gameserver/Catalogue.h"

#include "engine/base/Bytes.h"
#include "engine/base/WallClock.h"
#include "engine/base/files.h"
#include "services/gameserver/cards.h"
#include "services/gameserver/protocol.h"

#include <algorithm>
#include <cmath>
#include <sstream>

namespace tess {

namespace {

// The number at this index of the list, or 0 when there is none.
int64_t at(const Json& list, int64_t place) {
    return place >= 0 && static_cast<size_t>(place) < list.size() ? list[static_cast<size_t>(place)].as<int64_t>() : 0;
}

template<class Items, class Write>
std::string joined(const Items& items, const char* between, Write write) {
    std::string text;
    for (const auto& item : items) text += (&item == &*std::begin(items) ? "" : between) + write(item);
    return text;
}

}

Catalogue::Catalogue(Json data) : data_(std::move(data)) {
    const size_t weapons = data_["weapons"].size(), characters = data_["characters"].size();
    counts_ = {{Goods::items, data_["items"].size()},
               {Goods::weapons, weapons},
               {Goods::weaponSkins, data_["weaponSkins"].size()},
               {Goods::characters, characters},
               {Goods::looks, data_["looks"].as<size_t>()},
               {Goods::special, data_["special"].size()},
               {Goods::clothes, data_["clothes"].size()},
               {Goods::skins, data_["skins"].size()},
               {Goods::parameters, data_["parameters"]["values"].size()},
               {Goods::ammunition, data_["ammunition"].size()},
               {Goods::upgrades, weapons * upgradeKinds},
               {Goods::cards, data_["cards"].size() * protocol::cardLevels},
               {Goods::wornCards, characters * cardPlaces},
               {Goods::wornClothes, characters * clothesPlaces},
               {Goods::experience, characters},
               {Goods::levels, characters},
               {Goods::chosenLooks, characters},
               {Goods::chosenPaints, weapons},
               {Goods::openWeapons, weapons},
               {Goods::openItems, data_["items"].size()},
               {Goods::openSpecial, data_["special"].size()},
               {Goods::openMissions, highestMission() + 1},
               {Goods::missionScores, highestMission() + 1}};
    priceList_ = makePriceList();
}

Catalogue Catalogue::ofFile(const std::filesystem::path& file) {
    return Catalogue(Json::parse(ByteView(readFile(file)).text()));
}

size_t Catalogue::count(Goods kind) const { return counts_.at(kind); }

int64_t Catalogue::price(Goods kind, int64_t number) const {
    if (!has(kind, number)) return 0;
    const auto place = static_cast<size_t>(number);
    switch (kind) {
    case Goods::items: return data_["items"][place]["price"].as<int64_t>();
    case Goods::weapons: return data_["weapons"][place]["price"].as<int64_t>();
    case Goods::weaponSkins: return data_["weaponSkins"][place]["price"].as<int64_t>();
    case Goods::clothes: return at(data_["clothes"], number);
    case Goods::skins: return at(data_["skins"], number);
    default: return 0;
    }
}

int64_t Catalogue::rent(int64_t special, int64_t tariff) const {
    return has(Goods::special, special) ? at(data_["special"][static_cast<size_t>(special)], tariff) : 0;
}

int64_t Catalogue::ammunitionPrice(int64_t kind, int64_t step) const {
    return has(Goods::ammunition, kind) ? at(data_["ammunition"][static_cast<size_t>(kind)], step) : 0;
}

int64_t Catalogue::parameterPrice(int64_t step) const { return at(data_["parameters"]["prices"], step); }
int64_t Catalogue::parameterLevel(int64_t step) const { return at(data_["parameters"]["levels"], step); }
int64_t Catalogue::neededLevel(Goods kind, int64_t number) const {
    if (!has(kind, number)) return 0;
    if (kind == Goods::special) return at(data_["specialLevels"], number);
    const Json* level = data_[kind == Goods::items ? "items" : "weapons"][static_cast<size_t>(number)].find("level");
    return level ? level->as<int64_t>() : 0;
}
size_t Catalogue::highestMission() const {
    size_t highest = 0;
    for (const Json& mission : data_["missions"]) highest = std::max(highest, mission["id"].as<size_t>());
    return highest;
}

int64_t Catalogue::unlockPrice(Goods kind, int64_t number) const {
    constexpr int64_t aLevel = 1000, aMission = 1000;
    for (auto [thing, open] : unlockable) {
        if (kind == open) return neededLevel(thing, number) * aLevel;
    }
    const auto& missions = data_["missions"];
    const bool isMission = kind == Goods::openMissions && std::ranges::any_of(missions, [&](const Json& mission) {
                               return mission["id"].as<int64_t>() == number;
                           });
    return isMission ? aMission : 0;
}

int64_t Catalogue::mergePrice(int64_t cardLevel) const {
    const Json& prices = data_["cardPrices"];
    return at(prices, std::min(cardLevel, static_cast<int64_t>(prices.size()) - 1));
}

int64_t Catalogue::vipPrice(int64_t tariff) const { return at(data_["vip"], tariff); }

// An upgrade costs a share of the weapon's price. The share grows with each step.
int64_t Catalogue::upgradePrice(int64_t weapon, int64_t kind, int64_t step) const {
    if (!has(Goods::weapons, weapon)) return 0;
    const Json& record = data_["weapons"][static_cast<size_t>(weapon)];
    if (step < 0 || step >= at(record["steps"], kind)) return 0;
    const Json &rules = data_["upgrades"], &shares = rules["shares"];
    const double share = shares[std::min<size_t>(static_cast<size_t>(step), shares.size() - 1)].as<double>();
    constexpr double roundTo = 10;
    const double price = std::round(share * record["price"].as<double>() / roundTo) * roundTo;
    return std::max(static_cast<int64_t>(price), rules["least"].as<int64_t>() * (step + 1));
}

std::vector<std::string> Catalogue::offered(Offer kind, int64_t time) const {
    std::vector<std::string> found;
    for (const Json& offer : data_["offers"]) {
        const bool isRunning = DateTime::parse(offer["expire"].text()) > DateTime::utc(static_cast<double>(time));
        if (!isRunning || offer["type"].as<int>() != static_cast<int>(kind) || offer["params"].isNull()) continue;
        std::istringstream things(offer["params"].text());
        for (std::string thing; std::getline(things, thing, ',');) found.push_back(thing);
    }
    return found;
}

int Catalogue::levelOf(int64_t experience) const {
    int level = 0;
    for (const Json& begin : data_["levels"]) level += experience >= begin.as<int64_t>();
    return std::max(level - 1, 0);
}

int64_t Catalogue::experienceOf(int64_t characterLevel) const {
    int64_t sum = 0;
    for (int64_t level = 0; level <= characterLevel; ++level) sum += at(data_["characterLevels"], level);
    return sum;
}

// A skin that the list doesn't contain belongs to the character with the same number.
int64_t Catalogue::characterOfSkin(int64_t skin) const {
    const int64_t character = has(Goods::skins, skin) ? at(data_["skinCharacters"], skin) : -1;
    return character >= 0 ? character : skin;
}

int Catalogue::cardOfRarity(int rarity, double drawn) const {
    std::vector<int> found;
    const Json& cards = data_["cards"];
    for (; found.empty() && rarity >= 0; --rarity) {
        for (size_t card = 0; card < cards.size(); ++card) {
            if (cards[card].as<int>() == rarity) found.push_back(static_cast<int>(card));
        }
    }
    return found.at(std::min(static_cast<size_t>(drawn * static_cast<double>(found.size())), found.size() - 1));
}

// Entries 0 to 19 have fixed meanings. Then follow the items, weapons, special items and clothes; the last entry has their
// counts. Ammunition, skins, weapon upgrades and weapon skins have one entry each.
Json Catalogue::makePriceList() const {
    auto number = [](int64_t value) { return std::to_string(value); };
    std::vector<Json> list(20, "0");
    for (size_t row = 0; row < 6; ++row) list[6 + row] = data_["bank"][row];

    const Json& parameters = data_["parameters"];
    auto steps = [&](const Json& values) {
        std::string text = "h";
        for (size_t step = 0; step < values.size(); ++step) {
            const auto place = static_cast<int64_t>(step);
            text +=
                ":" + number(parameterLevel(place)) + ";0;" + number(parameterPrice(place)) + ";0;" + values[step].text();
        }
        return text;
    };
    const Json& values = parameters["values"];
    // The last row is written twice: one dialog reads the defence from the fourth place, another from the fifth.
    list[13] = joined(values, "*", steps) + "*" + steps(values[values.size() - 1]);
    list[14] = "100;0;100;100;0";    // health, armour, speed, jump, defence
    list[15] = "1";                  // the game notes events for its statistics
    list[16] = "0:0";
    list[17] = joined(data_["vip"], ";", [](const Json& price) { return price.text() + ":0"; });

    for (const Json& item : data_["items"]) list.push_back("0;" + item["price"].text() + ";0");
    for (const Json& weapon : data_["weapons"]) list.push_back("0;" + weapon["price"].text() + ";0;0;0;0;0");
    for (const Json& special : data_["special"])
        list.push_back("0;" + joined(special, ";", [](const Json& price) { return price.text(); }));
    for (const Json& price : data_["clothes"]) list.push_back("0;" + price.text() + ";0;0");
    list.push_back(joined(data_["ammunition"], ";", [](const Json& prices) {
        std::string text = "h";
        for (const Json& price : prices) text += ":1=0=" + price.text() + "=0=10";
        return text;
    }));
    list.push_back(joined(data_["skins"], "*", [](const Json& price) { return "0;" + price.text(); }));
    std::string upgrades;
    for (size_t weapon = 0; weapon < count(Goods::weapons); ++weapon) {
        if (weapon > 0) upgrades += ";";
        const Json& kinds = data_["weapons"][weapon]["steps"];
        for (size_t kind = 0; kind < kinds.size(); ++kind) {
            upgrades += kind > 0 ? "\nh" : "h";
            for (int64_t step = 0; step < kinds[kind].as<int64_t>(); ++step)
                upgrades += ":" + number(upgradePrice(static_cast<int64_t>(weapon), static_cast<int64_t>(kind), step)) + "g";
        }
    }
    list.push_back(upgrades);
    list.push_back(joined(data_["weaponSkins"], ";", [](const Json& skin) { return skin["price"].text(); }));
    list.push_back("0;" + number(static_cast<int64_t>(count(Goods::items))) + ";" +
                   number(static_cast<int64_t>(count(Goods::weapons))) + ";" +
                   number(static_cast<int64_t>(count(Goods::special))) + ";" +
                   number(static_cast<int64_t>(count(Goods::clothes))));
    return list;
}

}
