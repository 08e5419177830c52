#include "game/progress/ownedUpgrades.h"

#include "engine/base/Json.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

const LoginPart parts[] = {{"wpu",
                            [](const Json& upgrades) {
                                WeaponUpgrade::Parse(upgrades);
                                WeaponSkins::Parse(upgrades);
                            }},
                           {"unlock", &ItemUnlock::Parse}};

}

void WeaponUpgrade::Parse(const Json& levels) {
    if (levels.kind() != Json::Kind::object) return;
    for (const Asset<WeaponParamsObj>& weapon : Tess::IS->weaponParams) {
        auto level = [&](int quality) {
            const Json* value = levels.find(std::to_string(weapon->id) + "_" + std::to_string(quality));
            return value ? value->as<int>() : 0;
        };
        weapon->setLevels(level(0), level(1), level(2), level(3));
    }
    applyAmmunition();
}

void WeaponUpgrade::applyAmmunition() {
    for (const Asset<WeaponParamsObj>& weapon : Tess::IS->weaponParams) {
        if (weapon->bulletGroup == BulletGroup::none || weapon->initialAmountArray.empty()) continue;
        const int top = static_cast<int>(weapon->initialAmountArray.size()) - 1;
        weapon->initialAmountIndex = std::clamp(Tess::GPS->ammunitionLevels[static_cast<int>(weapon->bulletGroup)], 0, top);
        weapon->initialAmount = weapon->initialAmountArray[weapon->initialAmountIndex];
    }
}

WeaponUpgradeData WeaponUpgrade::getUpgradeData(int number) {
    const WeaponParamsObj& weapon = *Tess::IS->weaponParams[static_cast<size_t>(number)];
    const size_t priced = Tess::GPS->upgradePrice[0][0].size() - 1;
    WeaponUpgradeData data;
    auto tell = [&](size_t place, const auto& table, int index) {
        data.upgradeIndex[place] = index;
        data.upgradeAvail[place] = static_cast<int>(std::min(table.size(), priced));
        if (static_cast<size_t>(index) >= table.size()) return;
        const int next = std::clamp(index + 1, index, std::max(data.upgradeAvail[place] - 1, index));
        data.upgradeValue[place] = static_cast<float>(table[static_cast<size_t>(index)]);
        data.nextValue[place] = static_cast<float>(table[static_cast<size_t>(next)]);
    };
    if (!weapon.Damage.empty()) {    // damage grows with the character's level and can't be bought
        const int level = Tess::GPS->characterLvl[static_cast<size_t>(Tess::GPS->shownCharacter())];
        data.upgradeValue[0] = data.nextValue[0] = LevelRange::GetImpactFromLevel(
            weapon.Damage.front(), weapon.Damage.back(), level, PlayerGoods::characterTopLevel);
    }
    tell(1, weapon.AccuracyArray, weapon.currentAccuracyIndex);
    tell(2, weapon.DeltaShotArray, weapon.currentDeltaShotIndex);
    tell(3, weapon.clipSize, weapon.currentClipSizeIndex);
    tell(4, weapon.initialAmountArray, weapon.initialAmountIndex);
    return data;
}

std::array<float, 5> WeaponUpgrade::getUpgradeValue(int weapon, bool isNext) {
    constexpr float least = 0.001f;    // a spread or a delay of 0 would count as infinitely good
    const WeaponUpgradeData data = getUpgradeData(weapon);
    std::array<float, 5> shown = isNext ? data.nextValue : data.upgradeValue;
    shown[1] = 77.7f * std::pow(1 / (std::max(shown[1], least) * 100), 0.25f);
    shown[2] = 1 / std::max(shown[2], least);
    return shown;
}

int WeaponUpgrade::price(int number, int quality) {
    constexpr size_t ammunition = 4, inCoins = 2;
    const auto weapon = static_cast<size_t>(number), part = static_cast<size_t>(quality);
    const WeaponUpgradeData data = getUpgradeData(number);
    if (data.upgradeIndex[part] + 1 >= data.upgradeAvail[part]) return 0;
    const auto step = static_cast<size_t>(data.upgradeIndex[part]);
    const GameParamsScript& profile = *Tess::GPS;
    if (part != ammunition) return profile.upgradePrice[weapon][part][step];
    return profile.bulletsPrice[static_cast<size_t>(Tess::IS->weaponParams[weapon]->BulletsType)][step][inCoins];
}

void WeaponSkins::Parse(const Json& skins) {
    if (skins.kind() != Json::Kind::object) return;
    GameParamsScript& profile = *Tess::GPS;
    for (size_t weapon = 0; weapon < Tess::IS->weaponParams.size(); ++weapon) {
        if (const Json* skin = skins.find("w" + std::to_string(weapon)))
            profile.weaponsCurrentSkin[weapon] = DataUtils::ParseInt(skin->text());
    }
    for (size_t skin = 0; skin < Tess::IS->weaponSkins.size(); ++skin) {
        if (skins.has("s" + std::to_string(skin))) profile.weaponsSkin[skin] = 1;
    }
}

int WeaponSkins::weaponId(int skin) { return Tess::IS->weaponSkins[static_cast<size_t>(skin)]->weaponParams->id; }
int WeaponSkins::Count(int weapon) { return static_cast<int>(select(weapon, false).size()) - 1; }

List<int> WeaponSkins::select(int weapon, bool onlyAwail) {
    List<int> skins{-1};
    for (const Asset<WSkinDescObj>& skin : Tess::IS->weaponSkins) {
        const bool isOwned = Tess::GPS->weaponsSkin[static_cast<size_t>(skin->id)] > 0;
        if (weaponId(skin->id) == weapon && (isOwned || (!onlyAwail && !skin->hidden))) skins.push_back(skin->id);
    }
    return skins;
}

bool WeaponRang::needParamsUpgrade(int weapon) {
    const GameParamsScript& profile = *Tess::GPS;
    if (profile.hasWeapon(weapon) || profile.weaponUnlock[weapon]) return false;
    return profile.playerLevel + 1 < Tess::IS->weaponParams[static_cast<size_t>(weapon)]->needLevel;
}

bool WeaponRang::needUnlock(int number) {
    const auto& weapons = Tess::IS->weaponParams;
    auto isOwned = [](int weapon) { return Tess::GPS->hasWeapon(weapon); };
    const WeaponParamsObj& weapon = *weapons[static_cast<size_t>(number)];
    return !isOwned(number) &&
           std::any_of(weapons.begin(), weapons.begin() + number, [&](const Asset<WeaponParamsObj>& other) {
               const bool isLesser = other->weaponGroup == weapon.weaponGroup && other->order < weapon.order;
               return isLesser && !isOwned(other->id) && needParamsUpgrade(other->id);
           });
}

void ItemUnlock::Parse(const Json& codes) {
    if (codes.isNull()) return;
    GameParamsScript& profile = *Tess::GPS;
    const std::pair<char, IntHash*> sets[] = {
        {'w', &profile.weaponUnlock}, {'s', &profile.specUnlock}, {'i', &profile.itemUnlock}, {'m', &profile.missionUnlock}};
    for (const Json& code : codes) {
        const std::string text = code.text();
        const int number = DataUtils::ParseInt(std::string_view(text).substr(std::min<size_t>(text.size(), 1)));
        for (auto [letter, set] : sets) {
            if (text.starts_with(letter)) set->set(number, true);
        }
    }
}

// The codes of packs and rewards have no letter for special items.
std::string ItemUnlock::codeOf(const FastInventar& thing) {
    return thing.is(InventarType::spec) ? "s" + std::to_string(thing.Num) : thing.ToString();
}

void ItemUnlock::buy(const std::string& code, int level, int price) {
    auto write = [=] {
        return Tess::GPS->playerMoney >= price ? std::optional(requests::unlock(code, level)) : std::nullopt;
    };
    Tess::SS->ask({"unlock " + code, write}, {*Tess::GPS, [price](const std::string& answer) {
                                                  if (answer.empty() || answer == "0")
                                                      return Tess::SendSceneMessage("PurchaseRefused");
                                                  Parse(Json::parse(answer));
                                                  Tess::GPS->playerMoney -= price;
                                                  for (const char* event : {"UnlockEvent", "WeaponsUpdate"})
                                                      Tess::SendSceneMessage(event);
                                              }});
}

}
