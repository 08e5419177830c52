#include "game/progress/ownedUpgrades.h"

#include "engine/base/Json.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/login.h"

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
    Tess::IS->applyAmmunition();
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

}
