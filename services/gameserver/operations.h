#pragma once

#include "services/gameserver/Account.h"
#include "services/gameserver/parameters.h"

namespace tess {

enum class HttpMethod { get, post };

// A request of a signed-in player, within a transaction of its own.
struct Call {
    Account& account;
    const Parameters& sent;
    const Catalogue& catalogue;
    int64_t time;    // Unix seconds
    const std::string& signingKey;

    // For purchases: the balance, then `fields`. A refused one changes nothing at the game.
    std::string purchase(bool done, std::vector<std::string> fields) const;
    // All that he has of a kind, as the answer to its purchase tells it.
    std::string all(Goods kind) const { return joined(account.all(kind, catalogue.count(kind))); }
    bool owns(Goods kind, int64_t number) const { return account.get(kind, number) > 0; }
};

struct Operation {
    int64_t code;
    HttpMethod method;
    std::string (*run)(Call& call);    // answers the text that the game reads
};

const Operation* findOperation(int64_t code, HttpMethod method);

// Things, "i17;1": codes and counts. Weapons come for ever, money as "$500;500" or with the amount as its count.
void give(Account& account, const Catalogue& catalogue, std::string_view things);

// items.cpp
std::string changeItems(Call& call);
std::string useItem(Call& call);
std::string rentSpecial(Call& call);
std::string openChest(Call& call);
std::string takePackGift(Call& call);
std::string tellPacks(Call& call);

// weapons.cpp
std::vector<Json::Member> upgradeLevels(const Account& account, const Catalogue& catalogue);    // {"5_0", 2}
std::string buyWeapon(Call& call);
std::string buyAmmunition(Call& call);
std::string upgradeWeapon(Call& call);
std::string chooseWeaponSkin(Call& call);

// player.cpp
std::string rename(Call& call);
std::string notePresence(Call& call);
std::string tellMoney(Call& call);
std::string buyVip(Call& call);
std::string tellVip(Call& call);
std::string raiseParameter(Call& call);
std::string raiseParameterEarly(Call& call);
std::string buySkin(Call& call);
std::string chooseSkin(Call& call);
std::string buyClothes(Call& call);
std::string chooseClothes(Call& call);
std::string saveQuickSlots(Call& call);
std::string selectCharacter(Call& call);
std::string upgradeCharacter(Call& call);
std::string endRound(Call& call);

}
