#include "engine/base/Log.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"

// The player's cards. Each change is a request to the server, and the profile changes when the server has agreed.
namespace tess {

namespace {

CardProgress readCard(const Json& code) {
    const CardProgress card = CardProgress::ofCode(code.text());
    if (!card || static_cast<size_t>(card.index) >= Tess::IS->cardParams.size())
        throw std::invalid_argument("there is no card " + code.text());
    return card;
}

// Reads the whole answer before it changes anything. An unreadable answer counts as a refusal.
template<class Apply>
ServerReply answered(const GameParamsScript::CardCallback& done, Apply apply) {
    return {*Tess::GPS, [=](const std::string& text) {
                std::optional<CardProgress> result;
                try {
                    result = apply(Json::parse(text));
                } catch (const std::exception& error) {
                    logWarning("the server refuses to change cards: " + text + " (" + error.what() + ")");
                }
                done(result.has_value(), result.value_or(CardProgress()));
            }};
}

std::string nameOf(int card) { return Tess::IS->cardParams[static_cast<size_t>(card)]->name(); }

}

void GameParamsScript::DeliteCard(int id, int level, int count) {
    std::erase_if(cards,
                  [&](const CardProgress& card) { return card.index == id && card.levelCard == level && count-- > 0; });
}

void GameParamsScript::HiddenCard(int id, int level, int count, bool hidden) {
    for (CardProgress& card : cards) {
        const bool isOne = card.index == id && card.levelCard == level && card.hidden != hidden;
        if (isOne && count-- > 0) card.hidden = hidden;
    }
}

int GameParamsScript::CardCount(int id, int level) const {
    return static_cast<int>(std::ranges::count(cards, CardProgress(id, level)));
}

int GameParamsScript::GetPriceUpgardeCard(int level) const {
    return PriceUpgradeCard[std::min(static_cast<size_t>(level), PriceUpgradeCard.size() - 1)];
}

void GameParamsScript::ReplaceCard(const CardProgress& card, int character, int slot, CardCallback done) {
    TessAnalytics::SendStat("Card select", {{"card", nameOf(card ? card.index : usedCard[character][slot].index)}});
    auto write = [=, this]() -> std::optional<ServerRequest> {
        if (card && CardCount(card.index, card.levelCard) < 1) return std::nullopt;
        return requests::wearCard(Json::array(character, slot, card, usedCard[character][slot]));
    };
    Tess::SS->ask({wishFor("wear", character, slot), write}, answered(done, [this](const Json& answer) {
                      const auto wearer = answer[0].as<size_t>(), place = answer[1].as<size_t>();
                      const CardProgress now = answer[2].isNull() ? CardProgress() : readCard(answer[2]);
                      CardProgress& there = usedCard.at(wearer).at(place);
                      if (there) cards.push_back(there);
                      if (now) DeliteCard(now.index, now.levelCard, 1);
                      return there = now;
                  }));
}

void GameParamsScript::CardMerge(int id, int level, int price, int character, int slot, CardCallback done) {
    TessAnalytics::SendStat("Cards upgrade", {{"card", nameOf(id)}});
    const CardProgress first(id, 0);
    const List<CardProgress> gone = character < 0 ? List<CardProgress>{{id, level}, first} : List<CardProgress>{first};
    auto write = [=, this]() -> std::optional<ServerRequest> {
        const bool isThere = std::ranges::all_of(gone, [&](const CardProgress& card) {
            return CardCount(card.index, card.levelCard) >= std::ranges::count(gone, card);
        });
        if (!isThere || playerMoney < price) return std::nullopt;
        return requests::mergeCards(Json::array(gone, CardProgress(id, level + 1), price, character, slot));
    };
    Tess::SS->ask({wishFor("merge", id, level), write}, answered(done, [this](const Json& answer) {
                      List<CardProgress> consumed;
                      for (const Json& code : answer[0]) consumed.push_back(readCard(code));
                      const CardProgress better = readCard(answer[1]);
                      const int paid = answer[2].as<int>(), wearer = answer[3].as<int>();
                      CardProgress* place = wearer < 0 ? nullptr : &usedCard.at(wearer).at(answer[4].as<size_t>());
                      playerMoney -= paid;
                      for (const CardProgress& card : consumed) DeliteCard(card.index, card.levelCard, 1);
                      return place ? *place = better : cards.emplace_back(better);
                  }));
}

void GameParamsScript::SellCard(const CardProgress& card, int count, CardCallback done) {
    Tess::SS->SendStatCount("Sell " + nameOf(card.index) + " ", count);
    auto write = [=, this]() -> std::optional<ServerRequest> {
        if (CardCount(card.index, card.levelCard) < count) return std::nullopt;
        return requests::sellCards(Json::array(card, count, count * cardRules::price(CardRule(card))));
    };
    Tess::SS->ask({wishFor("sell", card.index, card.levelCard), write}, answered(done, [this](const Json& answer) {
                      const CardProgress sold = readCard(answer[0]);
                      const int pieces = answer[1].as<int>();
                      playerMoney += answer[2].as<int>();
                      DeliteCard(sold.index, sold.levelCard, pieces);
                      return sold;
                  }));
}

// The given cards are taken back from crafting before they are deleted, so that exactly these cards vanish.
void GameParamsScript::Craft(const List<CardProgress>& given, CardCallback done) {
    Tess::SS->SendStat("Craft ");
    auto write = [=, this]() -> std::optional<ServerRequest> {
        List<cardRules::Card> rules;
        for (const CardProgress& card : given) {
            auto isSame = [&](const CardProgress& other) {
                return other.index == card.index && other.levelCard == card.levelCard;
            };
            if (std::ranges::count_if(cards, isSame) < std::ranges::count_if(given, isSame)) return std::nullopt;
            rules.push_back(CardRule(card));
        }
        const cardRules::Odds odds = cardRules::odds(rules);
        return requests::craftCard(Json::array(odds, given, _srv_GetCard(odds[0], odds[1])));
    };
    Tess::SS->ask({"craft", write}, answered(done, [this, given](const Json& answer) {
                      const CardProgress made(answer[2].as<int>(), 0);
                      Tess::IS->cardParams.at(made.index);
                      for (const CardProgress& card : given) {
                          HiddenCard(card.index, card.levelCard, 1, false);
                          DeliteCard(card.index, card.levelCard, 1);
                      }
                      return cards.emplace_back(made);
                  }));
}

cardRules::Card GameParamsScript::CardRule(const CardProgress& card) const {
    return {static_cast<int>(Tess::IS->cardParams[card.index]->rarityType), card.levelCard};
}

}
