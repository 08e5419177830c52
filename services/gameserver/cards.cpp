#include "services/gameserver/cards.h"

#include "engine/base/Random.h"
#include "services/gameserver/cardRules.h"
#include "services/gameserver/operations.h"

namespace tess {

namespace {

constexpr int64_t top = protocol::cardLevels - 1;
const std::string refused = "0";

int64_t cardOf(int64_t key) { return key / protocol::cardLevels; }
int64_t levelOf(int64_t key) { return key % protocol::cardLevels; }

// The key of a card's code; −1 for no card.
int64_t keyOf(const Call& call, const Json& code) {
    if (code.isNull() || code.text() == "***") return -1;
    const BadRequest unknown("a card that doesn't exist");
    const std::string text = code.text();
    if (text.size() != 3) throw unknown;
    int64_t number = 0;
    for (const char sign : text) {
        const size_t digit = protocol::codeDigits.find(sign);
        if (digit == protocol::codeDigits.npos) throw unknown;
        number = number * 64 + static_cast<int64_t>(digit);
    }
    const int64_t card = number / 64, level = number % 64, key = card * protocol::cardLevels + level;
    if (level > top || !call.catalogue.has(Goods::cards, key)) throw unknown;
    return key;
}

cardRules::Card ruleOf(const Call& call, int64_t key) {
    const Json& rarities = call.catalogue["cards"];
    return {rarities[static_cast<size_t>(cardOf(key))].as<int>(), static_cast<int>(levelOf(key))};
}

// Takes away all of these cards. Takes none when one of them is missing.
bool take(Call& call, const std::vector<int64_t>& keys) {
    std::map<int64_t, int64_t> counts;
    for (int64_t key : keys) ++counts[key];
    for (const auto& [key, count] : counts) {
        if (call.account.get(Goods::cards, key) < count) return false;
    }
    for (const auto& [key, count] : counts) call.account.add(Goods::cards, key, -count);
    return true;
}

// True if the character's level opens this slot. Slot 0 always holds the character's own card.
bool isOpen(const Call& call, int64_t character, int64_t place) {
    if (place < 1 || place >= cardPlaces || !call.owns(Goods::characters, character)) return false;
    return call.account.get(Goods::levels, character) >=
           call.catalogue["cardPlaces"][static_cast<size_t>(place - 1)].as<int64_t>();
}

int64_t placeOf(int64_t character, int64_t place) { return character * cardPlaces + place; }
int64_t worn(const Call& call, int64_t character, int64_t place) {
    return call.account.get(Goods::wornCards, placeOf(character, place)) - 1;
}
void wear(Call& call, int64_t character, int64_t place, int64_t key) {
    call.account.set(Goods::wornCards, placeOf(character, place), key + 1);
}

}

std::string cardCode(int64_t key) {
    if (key < 0) return "***";
    const auto card = static_cast<size_t>(cardOf(key));
    return {protocol::codeDigits[card / 64], protocol::codeDigits[card % 64],
            protocol::codeDigits[static_cast<size_t>(levelOf(key))]};
}

int drawCard(const Catalogue& catalogue, int common, int rare) {
    const int draw = randomInt(1, 100);
    return catalogue.cardOfRarity(draw <= common ? 0 : draw <= common + rare ? 1 : 2, randomFloat(0, 1));
}

std::string wearCard(Call& call, const Json& wish) {
    const auto character = wish[0].as<int64_t>(), place = wish[1].as<int64_t>();
    const int64_t card = keyOf(call, wish[2]);
    if (!isOpen(call, character, place)) return refused;
    const Json& categories = call.catalogue["cardCategories"];
    for (int64_t other = 1; card >= 0 && other < cardPlaces; ++other) {
        const int64_t there = worn(call, character, other);
        const bool clashes = there >= 0 && other != place &&
                             categories[static_cast<size_t>(cardOf(there))] == categories[static_cast<size_t>(cardOf(card))];
        if (clashes) return refused;
    }
    const int64_t before = worn(call, character, place);
    if (card >= 0 && !take(call, {card})) return refused;
    if (before >= 0) call.account.add(Goods::cards, before, 1);
    wear(call, character, place, card);
    return Json::array(character, place, card >= 0 ? Json(cardCode(card)) : Json()).write();
}

// Merges a card with a card of the first level into a better one. The card to improve may be worn by a character.
std::string mergeCards(Call& call, const Json& wish) {
    const int64_t better = keyOf(call, wish[1]), character = wish[3].as<int64_t>(), place = wish[4].as<int64_t>();
    if (better < 0 || levelOf(better) == 0) return refused;
    const int64_t card = better - 1, first = better - levelOf(better), price = call.catalogue.mergePrice(levelOf(card));
    const bool isWorn = character >= 0;
    if (isWorn && (!isOpen(call, character, place) || worn(call, character, place) != card)) return refused;
    const std::vector<int64_t> gone = isWorn ? std::vector{first} : std::vector{card, first};
    if (call.account.money() < price || !take(call, gone)) return refused;
    call.account.pay(price);
    if (isWorn)
        wear(call, character, place, better);
    else
        call.account.add(Goods::cards, better, 1);
    std::vector<Json> codes;
    for (int64_t key : gone) codes.emplace_back(cardCode(key));
    return Json::array(codes, cardCode(better), price, character, place).write();
}

std::string sellCards(Call& call, const Json& wish) {
    const int64_t card = keyOf(call, wish[0]), count = wish[1].as<int64_t>();
    if (card < 0 || count < 1 || call.account.get(Goods::cards, card) < count) return refused;
    const int64_t money = count * cardRules::price(ruleOf(call, card));
    call.account.add(Goods::cards, card, -count);
    call.account.earn(money);
    return Json::array(cardCode(card), count, money).write();
}

std::string craftCard(Call& call, const Json& wish) {
    constexpr size_t needed = 3;
    std::vector<int64_t> given;
    std::vector<cardRules::Card> rules;
    for (const Json& code : wish[1]) {
        given.push_back(keyOf(call, code));
        if (given.back() < 0) return refused;
        rules.push_back(ruleOf(call, given.back()));
    }
    if (given.size() != needed || !take(call, given)) return refused;
    const cardRules::Odds odds = cardRules::odds(rules);
    const int drawn = drawCard(call.catalogue, odds[0], odds[1]);
    call.account.add(Goods::cards, drawn * protocol::cardLevels, 1);
    return Json::array(odds, wish[1], drawn).write();
}

}
