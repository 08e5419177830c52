#include "game/rules/BonusCounters.h"

#include "game/catalogue/kinds.h"
#include "game/core/Tess.h"
#include "game/rules/BattleListener.h"
#include "game/rules/DamageMessage.h"
#include "game/server/InventoryScript.h"

#include <utility>

namespace tess {

void BonusCounters::addKill(int weaponType, bool headshot) {
    add(BonusVariableType::kills);
    if (headshot) add(BonusVariableType::headshots);
    if (weaponType == WeaponType::Grenade) add(BonusVariableType::grenades);
    const WeaponParamsObj* weapon = InventoryScript::findWeapon(weaponType);
    if (weapon && weapon->weaponGroup == WeaponGroup::melee) add(BonusVariableType::nearFights);
}

void BonusCounters::set(BonusVariableType kind, int count) {
    const int before = std::exchange(counts_[static_cast<size_t>(kind)], count);
    if (!Tess::IS || count == 0) return;
    const auto& table = Tess::IS->bonusParams;
    earned.resize(table.size());
    for (size_t i = 0; i < table.size(); ++i) {
        if (table[i].bonusVariable != kind || before >= table[i].needForGetBonus || count < table[i].needForGetBonus)
            continue;
        ++earned[i];
        tellBattle(&BattleListener::bonusEarned, static_cast<int>(i));
    }
}

}
