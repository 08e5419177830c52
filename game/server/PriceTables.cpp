#include "game/server/PriceTables.h"

#include "engine/base/Json.h"
#include "game/core/AuxFunc.h"
#include "game/core/TryConvert.h"

#include <iterator>

namespace tess {

namespace {

using Pieces = List<std::string_view>;

Pieces cut(std::string_view text, char separator) { return StringExtensions::Pieces(text, separator); }

template<class Number>
void readNumbers(const Pieces& pieces, List<Number>& into) {
    for (size_t i = 0; i < pieces.size(); ++i) {
        if constexpr (std::is_same_v<Number, int>)
            into[i] = TryConvert::ToInt(pieces[i]);
        else
            into[i] = TryConvert::ToFloat(pieces[i]);
    }
}

// Reads entries such as "health=5" from the fifth piece on, for the first `codes` bonus types.
void readBonuses(const Pieces& pieces, size_t codes, List<float>& into) {
    for (size_t i = 4; i < pieces.size(); ++i) {
        Pieces bonus = cut(pieces[i], '=');
        float value = TryConvert::ToFloat(bonus[1]);
        for (size_t code = 0; code < codes; ++code) {
            if (PriceTables::BonusTypeCode[code] == bonus[0]) into[code] = value;
        }
    }
}

// Reads "0;120;0". The first price is in coins. The second one is in the platform's money, and counts unless it is 0.
void readItem(std::string_view entry, PriceValue& price) {
    if (entry.empty()) return;
    Pieces pieces = cut(entry, ';');
    price = PriceValue(TryConvert::ToInt(pieces[1]));
    if (pieces[2] != "0") price = PriceValue(TryConvert::ToInt(pieces[2]), true);
}

// Reads five groups joined by "*". Each group has a head and eight steps, joined by ":".
void readCharacterParameters(std::string text, List<List<List<float>>>& into) {
    std::replace(text.begin(), text.end(), '*', ':');
    Pieces steps = cut(text, ':');
    for (size_t kind = 0; kind < into.size(); ++kind) {
        for (size_t step = 0; step < into[kind].size(); ++step)
            readNumbers(cut(steps[1 + 9 * kind + step], ';'), into[kind][step]);
    }
}

void readAmmunition(std::string_view text, List<List<List<int>>>& into) {
    Pieces kinds = cut(text, ';');
    for (size_t kind = 0; kind < kinds.size(); ++kind) {
        Pieces steps = cut(kinds[kind], ':');
        for (size_t step = 1; step < steps.size(); ++step) readNumbers(cut(steps[step], '='), into[kind][step - 1]);
    }
}

void readUpgrades(std::string_view text, List<List<List<PriceValue>>>& into) {
    Pieces weapons = cut(text, ';');
    for (size_t weapon = 0; weapon < weapons.size(); ++weapon) {
        std::string lines(weapons[weapon]);
        for (size_t at; (at = lines.find("\r\n")) != lines.npos;) lines.erase(at, 1);
        std::replace(lines.begin(), lines.end(), '\r', '\n');
        Pieces kinds = cut(lines, '\n');
        for (size_t kind = 0; kind < kinds.size(); ++kind) {
            Pieces prices = cut(kinds[kind], ':');
            for (size_t step = 1; step < prices.size(); ++step)
                into[weapon][kind][step - 1] = PriceValue::Parse(StringExtensions::Trimmed(prices[step]));
        }
    }
}

void readPairs(std::string_view text, List<List<int>>& into) {
    Pieces pairs = cut(text, ';');
    for (size_t i = 0; i < pairs.size(); ++i) readNumbers(cut(pairs[i], ':'), into[i]);
}

}

void PriceTables::readPrices(const Json& list) {
    PriceTables fresh = *this;
    auto text = [&](size_t place) { return list[place].text(); };
    auto number = [&](size_t place) { return TryConvert::ToInt(text(place)); };

    fresh.newLevelBonus = TryConvert::ToFloat(text(3));
    for (size_t row = 0; row < fresh.exchangeSpec.size(); ++row) {
        std::string entry = text(6 + row);
        Pieces pieces = cut(entry, ';');
        float amount = TryConvert::ToFloat(pieces[1]);
        fresh.exchangeSpec[row] = {TryConvert::ToFloat(pieces[0]), amount, TryConvert::ToFloat(pieces[2]),
                                   amount + static_cast<float>(TryConvert::ToInt(pieces[2]))};
    }
    fresh.specToMoney = number(12);
    readCharacterParameters(text(13), fresh.charParamsPrice);
    const std::string bases = text(14);
    Pieces base = cut(bases, ';');
    int* const baseValues[] = {&fresh.playerBaseHealth, &fresh.playerBaseArmor, &fresh.playerBaseSpeed,
                               &fresh.playerBaseJump, &fresh.playerBaseDefend};
    for (size_t i = 0; i < std::size(baseValues); ++i) *baseValues[i] = TryConvert::ToInt(base[i]);
    fresh.countsPurchases = number(15) == 1;
    const std::string bonuses = text(16);
    fresh.bonusesPrice.assign(cut(bonuses, ';').size(), List<int>(2));
    readPairs(bonuses, fresh.bonusesPrice);
    readPairs(text(17), fresh.vipPrice);
    fresh.vipBonus = number(18);

    // Each thing that is sold has a text of its own. The last text of the list tells how many texts each kind has.
    const std::string counts = text(list.size() - 1);
    Pieces count = cut(counts, ';');
    auto countOf = [&](size_t kind) { return static_cast<size_t>(std::max(TryConvert::ToInt(count[kind]), 0)); };
    const size_t items = countOf(1), weapons = countOf(2), specItems = countOf(3), clothes = countOf(4);
    size_t place = 20;
    for (size_t i = 0; i < items; ++i) readItem(text(place++), fresh.inventarItemPrice1[i]);
    fresh.weaponsPrice1.assign(std::max<size_t>(weapons, PlayerGoods::weaponLimit), 0);
    for (size_t i = 0; i < weapons; ++i) {
        const std::string entry = text(place++);
        if (Pieces pieces = cut(entry, ';'); pieces.size() >= 7) fresh.weaponsPrice1[i] = TryConvert::ToInt(pieces[1]);
    }
    for (size_t i = 0; i < specItems; ++i) {
        const std::string entry = text(place++);
        Pieces pieces = cut(entry, ';');
        if (pieces.size() < 4) continue;
        for (size_t tariff = 0; tariff < 3; ++tariff)
            fresh.specItemsPrice1[i][tariff] = TryConvert::ToInt(pieces[tariff + 1]);
    }
    for (size_t i = 0; i < clothes; ++i) {
        const std::string entry = text(place++);
        if (entry.empty()) continue;
        Pieces pieces = cut(entry, ';');
        fresh.clothesPrice[i] = TryConvert::ToInt(pieces[1]);
        readBonuses(pieces, std::size(BonusTypeCode), fresh.clothesBonus[i]);
    }
    readAmmunition(text(place++), fresh.bulletsPrice);
    const std::string skins = text(place++);
    Pieces skin = cut(skins, '*');
    for (size_t i = 0; i < skin.size(); ++i) {
        Pieces pieces = cut(skin[i], ';');
        fresh.skinPrice[i] = TryConvert::ToInt(pieces[1]);
        readBonuses(pieces, 6, fresh.skinBonus[i]);
    }
    readUpgrades(text(place++), fresh.upgradePrice);
    const std::string weaponSkins = text(place++);
    readNumbers(cut(weaponSkins, ';'), fresh.weaponsSkinPrice1);
    *this = std::move(fresh);
}

}
