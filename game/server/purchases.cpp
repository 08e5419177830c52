/*
 * Sends the player's purchases to the server and books the answers in the profile. Most go through
 * buy(), which checks the conditions, asks the server and hands the answer to a method of the
 * inventory; a few whose answers have another form call ask() themselves. The book functions write
 * what the server reports into the profile, so stock and money follow its figures and aren't
 * calculated here. bookGift is the exception and changes the profile by itself. At login,
 * bookOwned fills the same tables with the same helpers.
 */
#include "game/server/purchases.h"

#include "engine/base/Json.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/ServerTime.h"
#include "game/server/signedAnswer.h"
#include "game/server/wardrobe.h"

// Each purchase: its request, and how its answer gets into the profile.
namespace tess {

// The inventory's method `book` takes the answer. When the purchase no longer fits or the server refuses it, the player sees a
// message and the profile is loaded again.
void ServerScript::buy(std::string thing, ServerRequest request, std::function<bool()> fits, Book book, ServerReply done) {
    // The condition is tested when the request is written, not when buy() is called, so it sees
    // the money of that moment. Request and condition are copied into the function because it may
    // run after buy() has returned.
    auto write = [=] { return fits() ? std::optional(request) : std::nullopt; };
    ask({std::move(thing), write}, {*this, [book, done = std::move(done)](const std::string& answer) {
                                        // An empty answer is a refusal. Note that done runs in
                                        // both cases, so it has to cope with an empty text.
                                        if (answer.empty())
                                            Tess::SendSceneMessage("PurchaseRefused");
                                        else
                                            (*Tess::IS.*book)(answer);
                                        done(answer);
                                    }});
}

namespace {

// An end of 1 stands for no end at all. takeEnds replaces it by a moment about 115 days ahead.
constexpr int64_t forEver = 1, longEnough = 10'000'000;    // seconds

std::function<bool()> canPay(int price) {
    // The price is fixed here, but the money is read at each call.
    return [price] { return Tess::GPS->playerMoney >= price; };
}

template<class Number>
void take(const List<int64_t>& from, List<Number>& into, size_t most = SIZE_MAX) {
    // The shortest of list, table and limit decides. Three values for a table of five leave the
    // last two entries alone, and an empty list changes nothing.
    for (size_t i = 0; i < std::min({from.size(), into.size(), most}); ++i) into[i] = static_cast<Number>(from[i]);
}

template<class Number>
void takeEnds(const List<int64_t>& ends, const ServerTime& now, List<Number>& into) {
    for (size_t i = 0; i < std::min(ends.size(), into.size()); ++i)
        into[i] = static_cast<Number>(now.onGameClock(ends[i] == forEver ? now.unix + longEnough : ends[i]));
}

void takeParameters(const List<int64_t>& levels, PlayerProfile& profile) {
    // The order has to match the server's list, since the levels come without names.
    int* const into[] = {&profile.playerHealth, &profile.playerArmor, &profile.playerSpeed, &profile.playerDefend};
    for (size_t i = 0; i < std::min(levels.size(), std::size(into)); ++i) *into[i] = static_cast<int>(levels[i]);
}

// Pairs the time in the answer with the game's time at the moment of booking, so this has to be
// called while the answer is fresh.
ServerTime timeOf(const SignedAnswer& answer) { return {answer.time, gameTime()}; }

}

// Items

void ServerScript::BuyItem(int numItem, int itemsCount, int price) {
    // Counts the attempt, even when the money turns out to be too little.
    SendStatCount("BuyItem" + std::to_string(numItem), itemsCount);
    // The caller gives the price of one piece; the request and the check both need the sum.
    const int all = price * itemsCount;
    buy(wishFor("item", numItem), requests::buyItemFor(numItem, itemsCount, all), canPay(all),
        &InventoryScript::BuyItemDone);
}

void bookItems(PlayerProfile& profile, const SignedAnswer& answer) {
    // A refused answer leaves stock and money as they are.
    if (answer.isRefused()) return;
    // The list holds the new totals, not the difference, so booking the same answer twice does no
    // harm.
    take(answer.list(4), profile.inventarItems, profile.inventarItemsLength);
    profile.playerMoney = answer.money();
}

void ServerScript::BuySpecItem(int item, int tariff) {
    // Each special item has its own row of prices, one for each tariff.
    const int price = Tess::GPS->specItemsPrice1[static_cast<size_t>(item)][static_cast<size_t>(tariff)];
    buy(wishFor("rent", item), requests::rentSpecial(item, tariff), canPay(price), &InventoryScript::BuySpecItemDone);
}

void bookSpecials(PlayerProfile& profile, const SignedAnswer& answer) {
    // The server sends the ends of all rentals, so the whole table is renewed and not only the
    // item just rented.
    takeEnds(answer.list(4), timeOf(answer), profile.inventarSpecItems);
    profile.playerMoney = answer.money();
}

// VIP

void ServerScript::BuyVIP(int tariff) {
    // Goes past buy() because the refusal has another form here, "0" instead of an empty text, and
    // BuyVIPDone takes no answer. The money isn't checked beforehand, so the decision is left to
    // the server.
    ask({wishFor("vip", tariff), [tariff] { return requests::buyVip(tariff); }},
        {*this, [](const std::string& answer) {
             if (answer == "0") return Tess::SendSceneMessage("PurchaseRefused");
             Tess::IS->BuyVIPDone();
         }});
}

void bookVip(PlayerProfile& profile, const SignedAnswer& answer) {
    const ServerTime now = timeOf(answer);
    // The answer gives the end as a moment in Unix seconds, not as a duration. With a time of
    // 1000, a game time of 50 and an end at 1600, VIP lasts until 650 on the game's clock.
    profile.vipEnd = static_cast<float>(now.game + static_cast<double>(answer.number(3) - now.unix));
    profile.playerMoney = answer.money();
}

// Weapons

void ServerScript::BuyWeapon(int weapon, int tariff, int price) {
    SendStat("BuyWeapon" + std::to_string(weapon));
    // A weapon that the player has got in the meantime no longer fits, so it isn't paid for twice.
    auto fits = [=] { return !Tess::GPS->hasWeapon(weapon) && canPay(price)(); };
    buy(wishFor("weapon", weapon), requests::buyWeaponFor(weapon, tariff, price), fits, &InventoryScript::BuyWeaponDone);
}

void bookWeapons(PlayerProfile& profile, const SignedAnswer& answer) {
    // As with the rentals, the list holds the ends for all weapons by their numbers.
    takeEnds(answer.list(4), timeOf(answer), profile.inventarWeapons);
    profile.playerMoney = answer.money();
}

void ServerScript::BuyBullets(int type, int step, int price, ServerReply done) {
    // The caller's done runs after BuyBulletsDone, or after the message about a refusal.
    buy(wishFor("ammunition", type), requests::buyAmmunition(type, step), canPay(price), &InventoryScript::BuyBulletsDone,
        std::move(done));
}

void bookAmmunition(PlayerProfile& profile, const SignedAnswer& answer) {
    // Complete levels, which replace the old ones.
    take(answer.list(4), profile.ammunitionLevels);
    profile.playerMoney = answer.money();
}

// Uses ask() directly, because the answer is a JSON object with money and cards instead of a
// signed list. Unlike in buy(), done runs only after a success.
void ServerScript::UpgradeWeapon(int weapon, int quality, int step, int price, ServerReply done) {
    auto write = [=] {
        return canPay(price)() ? std::optional(requests::upgradeWeaponFrom(weapon, quality, step)) : std::nullopt;
    };
    ask({wishFor("upgrade", weapon, quality), write}, {*this, [done = std::move(done)](const std::string& text) {
                                                           // An empty text isn't valid JSON, so it is turned
                                                           // into null before the tests.
                                                           const Json answer = text.empty() ? Json() : Json::parse(text);
                                                           // Money and error are tested separately: an answer
                                                           // with both is booked first and then reported as
                                                           // refused. The message about the upgrade comes last,
                                                           // when money and cards are already in the profile.
                                                           if (!answer.isNull() && answer.has("money")) {
                                                               bookUpgrade(*Tess::GPS, answer);
                                                               WeaponUpgrade::Parse(answer["wp"]);
                                                               Tess::SendSceneMessage("WeaponUpgradeEvent");
                                                           }
                                                           if (answer.isNull() || answer.has("error"))
                                                               return Tess::SendSceneMessage("PurchaseRefused");
                                                           done(text);
                                                       }});
}

void bookUpgrade(PlayerProfile& profile, const Json& answer) {
    // The money is a list here, and its second value is the one that counts.
    profile.playerMoney = TryConvert::ToInt(answer["money"][1].text());
}

void ServerScript::BuyWeaponSkin(int weapon, int skin) {
    // The price depends on the paint alone; the weapon matters only for the request.
    const int price = Tess::GPS->weaponsSkinPrice1[static_cast<size_t>(skin)];
    auto write = [=] { return canPay(price)() ? std::optional(requests::buyWeaponSkin(weapon, skin)) : std::nullopt; };
    ask({wishFor("paint", skin), write}, {*this, [skin](const std::string& text) {
                                              const Json answer = text.empty() ? Json() : Json::parse(text);
                                              if (answer.isNull() || answer.has("error"))
                                                  return Tess::SendSceneMessage("PurchaseRefused");
                                              // The number of the skin is carried over from the
                                              // request, because only the money is taken from the
                                              // answer. Booking comes before the message, so that
                                              // menus redraw with the new state.
                                              bookWeaponSkin(*Tess::GPS, skin, answer);
                                              Tess::SendSceneMessage("WeaponsUpdate");
                                          }});
}

void bookWeaponSkin(PlayerProfile& profile, int skin, const Json& answer) {
    profile.weaponsSkin[skin] = 1;
    profile.playerMoney = answer["money"].as<int>();
}

// Looks

void ServerScript::BuySkin(int numSkin) {
    SendStat("BuySkin" + std::to_string(numSkin));
    // The selected character puts on his new skin at once. Another one would be selected by that.
    auto wear = [numSkin](const std::string&) {
        const GameParamsScript& profile = *Tess::GPS;
        // A skin with a negative forCharacter is a character of its own, so its number is compared
        // with the selected character directly.
        const int wearer = Tess::IS->skins[numSkin]->forCharacter;
        // This also runs after a refusal, when the profile may not have the skin. The test of
        // ownership keeps it from being worn then.
        if (!profile.playerSkins[numSkin] || (wearer < 0 ? numSkin : wearer) != profile.playerCharacter) return;
        wearSkin(*Tess::GPS, *Tess::IS, numSkin);
        Tess::SendSceneMessage("UpdateChar");
        Tess::SS->SetSkin(numSkin);
    };
    // The price is looked up now and stays fixed for the later check.
    buy(wishFor("skin", numSkin), requests::buySkin(numSkin), canPay(Tess::GPS->skinPrice[static_cast<size_t>(numSkin)]),
        &InventoryScript::BuySkinDone, {*this, wear});
}

void bookSkins(PlayerProfile& profile, const SignedAnswer& answer) {
    // The whole table of skins is replaced as far as the list reaches, so the bought skin isn't
    // marked separately.
    take(answer.list(4), profile.playerSkins);
    profile.playerMoney = answer.money();
}

void ServerScript::BuyClothes(int numClothes) {
    SendStat("BuyClothes" + std::to_string(numClothes));
    buy(wishFor("clothes", numClothes), requests::buyClothes(numClothes),
        canPay(Tess::GPS->clothesPrice[static_cast<size_t>(numClothes)]), &InventoryScript::BuyClothesDone);
}

void bookClothes(PlayerProfile& profile, const SignedAnswer& answer) {
    // One entry for each piece of clothing, as in the table of skins.
    take(answer.list(4), profile.playerIsClothes);
    profile.playerMoney = answer.money();
}

// Parameters

void ServerScript::UpgradeParam(int parameter, int step, int price, ServerReply done) {
    // Both ways of raising a parameter share the wish's name and the booking; they differ only in
    // the request and in the price that the caller passes.
    buy(wishFor("parameter", parameter), requests::raiseParameterFrom(parameter, step), canPay(price),
        &InventoryScript::UpgradeParamDone, std::move(done));
}

void ServerScript::UpgradeParamUnlock(int parameter, int step, int price, ServerReply done) {
    buy(wishFor("parameter", parameter), requests::raiseParameterEarlyFrom(parameter, step), canPay(price),
        &InventoryScript::UpgradeParamDone, std::move(done));
}

void bookParameters(PlayerProfile& profile, const SignedAnswer& answer) {
    // The levels are in place 5 of this answer, while the other signed lists here are in place 4.
    takeParameters(answer.list(5), profile);
    profile.playerMoney = answer.money();
}

// Packs and gifts. The platform sells packs for real money, and tells PackAnswer() when one is paid.

void bookPack(PlayerProfile& profile, const Json& answer) {
    // The numbers are read through their text.
    auto numbers = [&](const char* key) {
        List<int64_t> list;
        for (const Json& number : answer[key]) list.push_back(DataUtils::ParseInt(number.text()));
        return list;
    };
    const List<int64_t> items = numbers("i"), owned = numbers("k"), looks = numbers("c");
    // Paints and weapons may be absent from the answer. Their tables then stay untouched, because
    // take() does nothing with an empty list and takeEnds isn't called.
    const List<int64_t> paints = answer.has("q") ? numbers("q") : List<int64_t>();
    const Json* time = answer.find("t");
    const ServerTime now{time ? DataUtils::ParseInt(time->as<std::string>()) : 0, gameTime()};
    // A pack without this value leaves the money as it is.
    if (const Json* money = answer.find("m")) profile.playerMoney = money->as<int>();
    take(items, profile.inventarItems, profile.inventarItemsLength);
    take(owned, profile.playerCharacters);
    take(looks, profile.hasAppearance);
    take(paints, profile.weaponsSkin);
    if (answer.has("w")) takeEnds(numbers("w"), now, profile.inventarWeapons);
}

// Adds a gift to the profile without an answer of the server. The count means pieces for items and
// days for weapons and special items; for looks and characters it has no effect.
void bookGift(PlayerProfile& profile, FastInventar thing, int count) {
    constexpr int day = 86400, unlimited = 1;
    switch (static_cast<InventarType>(thing.Type)) {
    // Counts of 0 or less still give one piece.
    case InventarType::items: profile.inventarItems[thing.Num] += std::max(1, count); break;
    case InventarType::weapons: {
        int64_t& until = profile.inventarWeapons[thing.Num];
        // A count of -1 stores 1, the profile's sign for no end. Otherwise 7 days add 604800
        // seconds to the present end.
        until = count == -1 ? unlimited : DataUtils::TimeAdd(static_cast<int>(until), count * day);
        break;
    }
    case InventarType::weaponSkin: profile.weaponsSkin[thing.Num] = 1; break;
    case InventarType::spec: {
        int& until = profile.inventarSpecItems[thing.Num];
        // At least one day is added, even when the count is 0 or negative.
        until = DataUtils::TimeAdd(until, std::max(1, count) * day);
        break;
    }
    case InventarType::character: profile.playerSkins[thing.Num] = 1; break;
    case InventarType::characterSkin: profile.hasAppearance[thing.Num] = 1; break;
    default: break;
    }
}

// The login

void bookOwned(PlayerProfile& profile, const Json& owned, const ServerTime& now) {
    // The lists are filed under the number of the request that buys such things, written as text.
    // A missing key gives an empty list, which leaves the table as it was. The parameter is auto
    // because the requests differ in type.
    auto list = [&](const auto& purchase) {
        const Json* text = owned.find(std::to_string(purchase.number));
        return text ? readNumberList(text->text()) : List<int64_t>();
    };
    takeEnds(list(requests::buyWeapon), now, profile.inventarWeapons);
    // These ends were set to zero by readPlayerRecord, so this has to run after it.
    takeEnds(list(requests::rentSpecial), now, profile.inventarSpecItems);
    take(list(requests::buySkin), profile.playerSkins);
    take(list(requests::buyClothes), profile.playerIsClothes);
    takeParameters(list(requests::raiseParameter), profile);
    take(list(requests::buyAmmunition), profile.ammunitionLevels);
}

}
