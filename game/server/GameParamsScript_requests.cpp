#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Settings.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/catalogue/EndGameStats.h"
#include "game/core/AuxFunc.h"
#include "game/core/ClientRoot.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/core/TryConvert.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/wardrobe.h"

// Requests about the profile.
namespace tess {

void GameParamsScript::SetSelectCharacter(int character, int look, ServerReply done) {
    auto write = [=] { return requests::selectCharacter(character, look); };
    Tess::SS->ask({wishFor("character", character, look), write},
                  {*this, [=, this](const std::string& answer) {
                       const int chosen =
                           TryConvert::ToInt(std::string_view(answer).substr(std::min<size_t>(answer.size(), 1)));
                       const bool isGift = playerCharacter < 0 && chosen == character;
                       if (isGift && chosen < characterLimit) playerCharacters[chosen] = 1;
                       if (chosen >= 0 && chosen < characterLimit && playerCharacters[chosen]) {
                           playerCharacter = chosen;
                           if (chosen == character) {    // otherwise the server has refused
                               appearance[chosen] = look;
                               boughtSkins[chosen] = -1;
                           }
                           dressCharacters(*this, *Tess::IS);
                       }
                       if (isGift) Tess::SendSceneMessage("UpdateChar");    // shops no longer offer the character
                       done(answer);
                   }});
}

// The level rises at once, and falls back when the server refuses.
void GameParamsScript::CharacterUpgrade(int character, int price, Reply<bool> done) {
    const std::string thing = wishFor("level", character);
    if (Tess::SS->isAwaited(thing)) return;
    TessAnalytics::SendStat("Character upgrade", {{"character", Tess::IS->characters[character]->name()}});
    const int level = characterLvl[character];
    const bool rises = level < characterTopLevel && characterXp[character] >= xpFromLvl[level + 1];
    auto raise = [this, character](int by) {
        characterLvl[character] += by;
        usedCard[character][0].levelCard += by;
    };
    auto write = [=, this] {
        return playerMoney >= price ? std::optional(requests::upgradeCharacter(character, price)) : std::nullopt;
    };
    Tess::SS->ask({thing, write}, {*this, [=, this](const std::string& answer) {
                                       const bool isDone = answer.starts_with('1');
                                       if (isDone)
                                           playerMoney -= Json::parse(answer.substr(1))["price"].as<int>();
                                       else if (rises)
                                           raise(-1);
                                       done(isDone);
                                   }});
    if (rises) raise(1);
}

void GameParamsScript::EndRound(int gameType, const EndGameStats& stats, ServerReply done) {
    const int mission = Tess::OH && Tess::OH->tempMap ? Tess::OH->tempMap->missionId : 0;
    auto text = [](int number) { return std::to_string(number); };
    protocol::Fields fields{{"oldexp", text(stats.playerExp)},
                            {"deltaexp", text(stats.deltaExp)},
                            {"oldfrags", text(stats.playerFrags)},
                            {"deltafrags", text(stats.deltaFrags)},
                            {"deltakills", text(stats.deltaInfection)},
                            {"game", text(gameType)},
                            {"mission", text(mission)},
                            {"crc", protocol::roundCheck(stats.deltaFrags + stats.deltaInfection)},
                            {"oldmoney", text(stats.playerMoney1)},
                            {"deltamoney", text(stats.NewDeltaDollar)},
                            {"oldlevel", text(stats.playerLevel)},
                            {"newlevel", text(stats.newLevel)},
                            {"dead", text(stats.deadTimes)},
                            {"win", text(stats.win)},
                            {"bonuses", ArrayExtensions::Implode(stats.bonuses, ";")},
                            {"timestamp", text(ServerScript::UnixTime())},
                            {"hide", "1;" + text(stats.glory)}};
    if (!stats.inTutorial) learn(stats.deltaExp);
    playerDead += stats.deadTimes;
    Tess::SS->Request(requests::endRound.named(std::move(fields)),
                      {*this, [done = std::move(done)](const std::string& answer) {
                           logInfo("SendEndLevel Ans: " + answer);
                           done(answer);
                       }});
}

void GameParamsScript::RestartNewDay() {
    settings().set("CountShowVideo", 0);
    settings().set("oldDay", dayNum);
}

// Chests

int GameParamsScript::_srv_GetCard(int commonChance, int rareChance) {
    const int drawn = randomInt(1, 100);
    int rarity = drawn <= commonChance ? 0 : drawn <= commonChance + rareChance ? 1 : 2;
    List<int> cardsOfRarity;
    for (; cardsOfRarity.empty() && rarity >= 0; --rarity) {
        for (const Asset<CardsParamObj>& card : Tess::IS->cardParams) {
            if (static_cast<int>(card->rarityType) == rarity) cardsOfRarity.push_back(card->id);
        }
    }
    return anyOf(cardsOfRarity);
}

namespace {

// Only a character that the player doesn't own is drawn.
ChestContent roll(GameParamsScript& profile, const ChestParamsObj& chest) {
    ChestContent content{.rarity = static_cast<int>(chest.rarity)};
    const float drawn = randomFloat(0, 100);
    float chance = 0;
    for (const ChestParamsObj::CharacterStruct& one : chest.charactersStruct) {
        if (profile.playerCharacters[one.character->id]) continue;
        chance += one.chans;
        if (content.character < 0 && chance >= drawn) content.character = one.character->id;
    }
    if (content.character >= 0) return content;
    if (!chest.money.empty()) content.money = anyOf(chest.money);
    for (int i = 0; i < chest.numClose; ++i)
        content.cards.push_back(profile._srv_GetCard(chest.commonChance, chest.rareChance));
    return content;
}

// The form in which requests and answers tell the content.
std::string codeOf(const ChestContent& content) {
    List<int> numbers{content.money, content.rarity, content.character};
    numbers.insert(numbers.end(), content.cards.begin(), content.cards.end());
    return DataUtils::Join(numbers, ';');
}

}

void GameParamsScript::OpenChest(const Asset<ChestParamsObj>& chest, int item, int money, ServerReply done) {
    auto write = [=, this, glory = nextGloryOpen]() -> std::optional<ServerRequest> {
        if (item < 0 ? glory != nextGloryOpen : inventarItems[item] < 1) return std::nullopt;
        return requests::openChest(money > 0 ? std::to_string(money) : codeOf(roll(*this, *chest)), item, nextGloryOpen);
    };
    Tess::SS->ask({wishFor("chest", item), write}, std::move(done));
}

std::optional<ChestContent> GameParamsScript::TakeChest(const std::string& answer) {
    List<int> numbers;
    for (std::string_view number : StringExtensions::Pieces(answer, ';')) numbers.push_back(TryConvert::ToInt(number, -2));
    constexpr size_t firstCard = 3;
    const auto isCard = [](int card) { return card >= 0 && static_cast<size_t>(card) < Tess::IS->cardParams.size(); };
    if (numbers.size() < firstCard || numbers[2] >= characterLimit ||
        !std::all_of(numbers.begin() + firstCard, numbers.end(), isCard)) {
        logWarning("the server refuses a chest: " + answer);
        return {};
    }
    ChestContent content{numbers[0], numbers[1], numbers[2]};
    content.cards.assign(numbers.begin() + firstCard, numbers.end());
    playerMoney += content.money;
    if (content.character >= 0) playerCharacters[content.character] = 1;
    for (int card : content.cards) cards.emplace_back(card, 0);
    return content;
}

namespace {

Asset<ChestParamsObj> giftOf(int character) {
    Asset<ChestParamsObj> gift = make<ChestParamsObj>();
    gift->charactersStruct.push_back({Tess::IS->characters[character], 100});
    return gift;
}

}

void GameParamsScript::TakeGloryReward(const GloryReward& reward, Reply<const std::optional<ChestContent>&> done) {
    Asset<ChestParamsObj> chest;
    if (reward.thing.is(InventarType::character)) chest = giftOf(reward.thing.Num);
    if (reward.thing.is(InventarType::items)) chest = Tess::IS->itemDesc[reward.thing.Num].as<ChestParamsObj>();
    OpenChest(chest, -1, reward.money, {*this, [=, this](const std::string& answer) {
                                            std::optional<ChestContent> content;
                                            if (reward.money == 0)
                                                content = TakeChest(answer);
                                            else if (const int money = TryConvert::ToInt(answer); money > 0)
                                                playerMoney += money, content = ChestContent{.money = money};
                                            if (content) CollectNextGlory();
                                            done(content);
                                        }});
}

void GameParamsScript::GiveCharacter(int character) {
    OpenChest(giftOf(character), -1, 0, {*this, [=, this](const std::string& answer) {
                                             const std::optional<ChestContent> content = TakeChest(answer);
                                             if (content && content->character >= 0)
                                                 arrivals.push_back({InventarType::character, content->character, 1});
                                         }});
}
}
