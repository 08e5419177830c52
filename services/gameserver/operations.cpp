#include "services/gameserver/operations.h"

namespace tess {

namespace {

using enum HttpMethod;
constexpr Operation operations[] = {
    {6, post, changeItems},
    {8, get, tellMoney},
    {9, get, raiseParameter},
    {10, get, buySkin},
    {12, post, rename},
    {14, get, buyAmmunition},
    {17, get, useItem},
    {23, get, buyVip},
    {23, post, tellVip},
    {26, get, chooseSkin},
    {27, get, buyWeapon},
    {28, get, rentSpecial},
    {30, get, buyClothes},
    {31, get, chooseClothes},
    {32, get, notePresence},
    {34, get, raiseParameterEarly},
    {668, post, saveQuickSlots},
    {700, post, upgradeWeapon},
    {702, post, chooseWeaponSkin},
    {801, post, upgradeCharacter},
    {804, post, selectCharacter},
    {805, post, openChest},
    {815, post, endRound},
    {1001, post, tellPacks},
    {1002, post, takePackGift},
};

}

const Operation* findOperation(int64_t code, HttpMethod method) {
    for (const Operation& operation : operations) {
        if (operation.code == code && operation.method == method) return &operation;
    }
    return nullptr;
}

std::string Call::purchase(bool done, std::vector<std::string> fields) const {
    fields.insert(fields.begin(), std::to_string(account.money()));
    return protocol::signedAnswer(done ? "0" : "1", account.id(), fields, time, signingKey);
}

void give(Account& account, const Catalogue& catalogue, std::string_view things) {
    while (!things.empty()) {
        auto next = [&] {
            const size_t end = std::min(things.find(';'), things.size());
            const std::string_view piece = things.substr(0, end);
            things.remove_prefix(std::min(end + 1, things.size()));
            return piece;
        };
        const std::string_view code = next();
        const int64_t count = wholeNumber(next()).value_or(1), number = wholeNumber(code.substr(1)).value_or(-1);
        if (code[0] == '$') {
            account.earn(number > 0 ? number : count);
            continue;
        }
        const auto kind = static_cast<Goods>(code[0]);
        const bool isGift = kind == Goods::items || kind == Goods::weapons || kind == Goods::weaponSkins ||
                            kind == Goods::characters || kind == Goods::looks;
        if (!isGift || !catalogue.has(kind, number)) throw std::invalid_argument("there is no " + std::string(code));
        if (kind == Goods::items)
            account.add(kind, number, count);
        else
            account.set(kind, number, forEver);
    }
}

}
