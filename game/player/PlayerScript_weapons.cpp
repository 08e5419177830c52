#include "engine/animation/Animator.h"
#include "engine/net/NetworkView.h"
#include "engine/scene/Object.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

// What an avatar carries, and what it has in its hands.
namespace tess {

namespace {

constexpr int longGun = 2;    // how the body holds it

}

void PlayerScript::takeProfile() {
    if (!Tess::GPS) return;
    const GameParamsScript& profile = *Tess::GPS;
    selectCharacter = static_cast<int16_t>(profile.shownCharacter());
    playerName = profile.playerName;
    if (profile.clan && !profile.clan->shortName.empty()) playerName = '[' + profile.clan->shortName + ']' + playerName;
    level = profile.playerLevel;
    PlayerDressSkin(profile.numSkinsCharacters[selectCharacter], profile.playerClothesStr(), true);
}

// Close quarters and a gun from the character's look, the rest as the player has laid it out.
void PlayerScript::fillQuickInventory() {
    _inventory.assign(InventoryScript::quickSlots, FastInventar::NONE);
    if (!Tess::IS) return;
    for (size_t slot = 3; slot < _inventory.size(); ++slot) _inventory[slot] = Tess::IS->fastInventar[slot];
    const CharacterParamsObj* character = characterParams();
    if (!character || character->appearanceObj.empty()) return;
    size_t look = Tess::GPS && isOwn() ? static_cast<size_t>(Tess::GPS->appearance[selectCharacter]) : 0;
    const auto& weapons = character->appearanceObj[look < character->appearanceObj.size() ? look : 0]->weapons;
    size_t count = isZombie() ? 1 : 2;
    for (size_t slot = 0; slot < std::min(count, weapons.size()); ++slot) {
        if (weapons[slot]) _inventory[slot] = {InventarType::weapons, weapons[slot]->id};
    }
}

void PlayerScript::ChoseFastInventar(int slot) {
    if (dead) return;
    slot = slot < 0 ? 9 : slot > 10 ? 0 : slot;
    if (static_cast<size_t>(slot) >= _inventory.size() || !_inventory[slot].is(InventarType::weapons)) return;
    ChangeWeapon(_inventory[slot].Num, -1);
    chosenFastInventar = slot;
}

void PlayerScript::ChoseFirstAvailWeapon() {
    bool hasGun = !isZombie() && _inventory.size() > 1 && _inventory[1].is(InventarType::weapons);
    ChoseFastInventar(hasGun ? 1 : 0);
}

void PlayerScript::ChangeWeapon(int weapon, int skinCode) {
    if (isHide || (weapon == currentWeapon && skinCode == currentWeaponSkin)) return;
    setAimMode(false);
    currentWeapon = dead ? -1 : weapon;
    currentWeaponSkin = -2;
    holdWeapon();
}

void PlayerScript::holdWeapon() {
    const WeaponParamsObj* held = currentWeaponParams();
    if (animator) animator->setInt("Weapon", held ? held->weaponType : longGun);
}

void PlayerScript::RestoreInventory() { view()->call("_RestoreInventory", view()->player(), false); }

void PlayerScript::_RestoreInventory(bool renew, const CallInfo&) {
    _weaponPickup.clear();
    if (!isOwn()) return;
    size_t count = Tess::IS ? Tess::IS->weaponParams.size() : 0;
    bullets.resize(count);
    clips.resize(count);
    for (size_t i = 0; i < count; ++i) {
        const WeaponParamsObj& weapon = *Tess::IS->weaponParams[i];
        bullets[i] = renew ? weapon.initialAmount : std::max(bullets[i], weapon.initialAmount);
        if (renew && !weapon.clipSize.empty()) clips[i] = weapon.clipSize[weapon.currentClipSizeIndex];
    }
    SetConfig(team, true);
    if (Tess::BCS && Tess::BCS->gameMode == GameMode::cooperative) canRestoreInventory = false;
}

}
