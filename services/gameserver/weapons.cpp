#include "services/gameserver/operations.h"

namespace tess {

// The answer must contain all upgraded weapons, since the game resets the others.
std::vector<Json::Member> upgradeLevels(const Account& account, const Catalogue& catalogue) {
    std::vector<Json::Member> levels;
    const std::vector<int64_t> steps = account.all(Goods::upgrades, catalogue.count(Goods::upgrades));
    for (size_t i = 0; i < steps.size(); ++i) {
        if (steps[i] > 0)
            levels.emplace_back(
                std::to_string(i / Catalogue::upgradeKinds) + "_" + std::to_string(i % Catalogue::upgradeKinds), steps[i]);
    }
    return levels;
}

// Weapons are only sold for good, because the price list has no other prices.
std::string buyWeapon(Call& call, int64_t weapon, int64_t tariff) {
    return buyWeaponFor(call, weapon, tariff, call.price(Goods::weapons, weapon));
}

// Refuses the purchase when the price has risen since the game showed it, for example because an offer has ended.
std::string buyWeaponFor(Call& call, int64_t weapon, int64_t tariff, int64_t shownPrice) {
    constexpr int64_t forGood = 2;
    const int64_t price = call.price(Goods::weapons, weapon);
    const bool mayBuy = price > 0 && price <= shownPrice && tariff == forGood && call.hasLevelFor(Goods::weapons, weapon) &&
                        !call.owns(Goods::weapons, weapon);
    const bool done = mayBuy && call.account.pay(price);
    if (done) call.account.set(Goods::weapons, weapon, forEver);
    return call.purchase(done, {"0", call.all(Goods::weapons)});
}

std::string buyAmmunition(Call& call, int64_t kind, int64_t step) {
    const int64_t price = call.catalogue.ammunitionPrice(kind, step);
    const bool done = price > 0 && call.account.get(Goods::ammunition, kind) == step && call.account.pay(price);
    if (done) call.account.add(Goods::ammunition, kind, 1);
    return call.purchase(done, {"0", call.all(Goods::ammunition)});
}

std::string upgradeWeapon(Call& call, int64_t weapon, int64_t kind) {
    const bool isPossible = call.owns(Goods::weapons, weapon) && kind >= 0 && kind < Catalogue::upgradeKinds;
    const int64_t step = isPossible ? call.account.get(Goods::upgrades, weapon * Catalogue::upgradeKinds + kind) : 0;
    return upgradeWeaponFrom(call, weapon, kind, step);
}

// A refusal also contains the current levels, since another client of the same player may have changed them.
std::string upgradeWeaponFrom(Call& call, int64_t weapon, int64_t kind, int64_t step) {
    if (!call.owns(Goods::weapons, weapon) || kind < 0 || kind >= Catalogue::upgradeKinds) return R"({"error":1})";
    const int64_t place = weapon * Catalogue::upgradeKinds + kind;
    const int64_t price = call.catalogue.upgradePrice(weapon, kind, step);
    const bool isDone = price > 0 && call.account.get(Goods::upgrades, place) == step && call.account.pay(price);
    if (isDone) call.account.add(Goods::upgrades, place, 1);
    const int64_t money = call.account.money();
    Json answer = Json::object(
        {{"money", Json::array(money, money)}, {"wp", Json::object(upgradeLevels(call.account, call.catalogue))}});
    if (!isDone) answer.set("error", 1);
    return answer.write();
}

std::string buyWeaponSkin(Call& call, int64_t weapon, int64_t skin) {
    const int64_t price = call.catalogue.price(Goods::weaponSkins, skin);
    const bool fits =
        price > 0 && call.catalogue["weaponSkins"][static_cast<size_t>(skin)]["weapon"].as<int64_t>() == weapon;
    if (!fits || (!call.owns(Goods::weaponSkins, skin) && !call.account.pay(price))) return R"({"error":1})";
    call.account.set(Goods::weaponSkins, skin, forEver);
    return Json::object({{"money", call.account.money()}}).write();
}

std::string chooseWeaponSkin(Call& call, int64_t weapon, int64_t skin) {
    const bool fits =
        skin < 0 || (call.owns(Goods::weaponSkins, skin) &&
                     call.catalogue["weaponSkins"][static_cast<size_t>(skin)]["weapon"].as<int64_t>() == weapon);
    if (!call.catalogue.has(Goods::weapons, weapon) || !fits) return "0";
    call.account.set(Goods::chosenPaints, weapon, std::max<int64_t>(skin, -1) + 1);
    return "1";
}

}
