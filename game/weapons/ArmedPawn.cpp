#include "game/weapons/ArmedPawn.h"

#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/rules/HideConfigObject.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "game/weapons/WeaponScript.h"
#include "game/weapons/WeaponWorld.h"

#include <algorithm>

// The quick inventory of an avatar, and the weapon in its hands.
namespace tess {

namespace {

constexpr int ownWeapons = InventoryScript::weaponSlots;
constexpr int wheelSlots = 10;
constexpr int unpainted = -2;

}

void ArmedPawn::describe(Describe<ArmedPawn>& pawn) {
    pawn.field("playerConfig", &ArmedPawn::playerConfig)
        .field("onlineId", &ArmedPawn::onlineId)
        .field("health", &ArmedPawn::health)
        .field("maxHealth", &ArmedPawn::maxHealth)
        .field("playerSkin", &ArmedPawn::playerSkin)
        .field("rotationX", &ArmedPawn::rotationX)
        .field("rotationY", &ArmedPawn::rotationY)
        .field("fieldOfView", &ArmedPawn::fieldOfView)
        .field("fieldOfViewAim", &ArmedPawn::fieldOfViewAim)
        .field("fieldOfViewZoom", &ArmedPawn::fieldOfViewZoom)
        .field("view3face", &ArmedPawn::view3face)
        .field("paused", &ArmedPawn::paused)
        .field("grounded", &ArmedPawn::grounded)
        .field("chosenFastInventar", &ArmedPawn::chosenFastInventar)
        .field("currentWeapon", &ArmedPawn::currentWeapon)
        .field("bullets", &ArmedPawn::bullets)
        .field("clips", &ArmedPawn::clips)
        .field("weaponObjHand", &ArmedPawn::weaponObjHand)
        .field("throwingHand", &ArmedPawn::throwingHand)
        .field("lastShotTime", &ArmedPawn::lastShotTime)
        .field("rechargingWeapon", &ArmedPawn::rechargingWeapon)
        .method("ChoseFastInventar", &ArmedPawn::ChoseFastInventar)
        .method("ChangeWeapon", &ArmedPawn::ChangeWeapon)
        .method("GetNewWeapon", &ArmedPawn::GetNewWeapon)
        .method("ReloadGun", &ArmedPawn::ReloadGun)
        .remote("_GiveLotOfDrop", &ArmedPawn::_GiveLotOfDrop, From::ownerOrMaster)
        .remote("_UseItemMagic", &ArmedPawn::_UseItemMagic)
        .remote("_CreateShotMin", &ArmedPawn::_CreateShotMin)
        .remote("_CreateRechargeSound", &ArmedPawn::_CreateRechargeSound)
        .remote("_CreateEmptyClipEvent", &ArmedPawn::_CreateEmptyClipEvent);
}

void ArmedPawn::AddHealth(int more, int moreArmor) {
    health = std::min(health + more, maxHealth);
    armor = std::min(armor + moreArmor, maxArmor);
}

Ref<ArmedPawn> ArmedPawn::own() { return realtime().player().avatar.as<ArmedPawn>(); }

const PlayerConfig& ArmedPawn::config() const {
    static const PlayerConfig standard;
    return _playerConfig ? *_playerConfig : standard;
}

const CharacterParamsObj* ArmedPawn::characterParams() const {
    bool known = Tess::IS && selectCharacter >= 0 && static_cast<size_t>(selectCharacter) < Tess::IS->characters.size();
    return known ? Tess::IS->characters[selectCharacter].get() : nullptr;
}

Ray ArmedPawn::getCamRay(bool offset) const {
    const Transform& eyes = cameraComp->transform();
    Vector3 ahead = eyes.forward();
    return {eyes.position() - (offset ? 0.5f : 0) * ahead, ahead};
}

namespace {

// Without those that nobody can hold in this battle, since other clients would ignore each of their hits.
List<FastInventar> ownWeaponsOf(const ArmedPawn& avatar) {
    List<FastInventar> own = Tess::IS->ownWeapons(*Tess::GPS);
    for (FastInventar& thing : own) {
        if (thing.is(InventarType::weapons) && !avatar.canHold(thing.Num)) thing = FastInventar::NONE;
    }
    return own;
}

}

// Game types without zombies: the player's own weapons, empty slots filled from his character's look, and a pistol when there is
// no gun. With zombies: the look's weapons only.
void ArmedPawn::fillQuickInventory() {
    _inventory.assign(InventoryScript::quickSlots, FastInventar::NONE);
    if (!Tess::IS) return;
    for (size_t slot = ownWeapons; isOwn() && slot < _inventory.size(); ++slot)
        _inventory[slot] = Tess::IS->fastInventar[slot];
    const bool isAmongPeople = !rules().traits().hasZombies;
    List<FastInventar> carried(ownWeapons);
    if (isOwn() && isAmongPeople && Tess::GPS) carried = ownWeaponsOf(*this);
    const int look = Tess::GPS && isOwn() ? Tess::GPS->appearance[selectCharacter] : 0;
    Tess::IS->lendWeapons(carried, selectCharacter, look, isZombie() ? 1 : 2);
    if (isAmongPeople && Tess::GPS) Tess::IS->lendGun(carried, *Tess::GPS);
    std::ranges::copy(carried, _inventory.begin());
}

int ArmedPawn::slotOfWeapon(int weapon) {
    if (weapon == bomb) return bombSlot;
    const WeaponParamsObj* params = InventoryScript::findWeapon(weapon);
    return params && params->weaponGroup == WeaponGroup::melee ? closeQuarters : firstGun;
}

// Choosing

namespace {

void tellToGetOut() { tellBattle(&BattleListener::message, Localize::T("Get out first"), 2); }

// The player has the thing, but can't use it here, any more or at all.
void tellWhyNotUsed(const ArmedPawn& avatar, const FastInventar& thing) {
    if (!avatar.isOwn() || thing.Num < 0) return;
    const bool isRented = thing.is(InventarType::spec);
    const auto number = static_cast<size_t>(thing.Num);
    const bool isUsedUp = isRented || avatar.itemCnt(thing.Num) < 1;
    const bool hasIt = isRented ? Tess::GPS->hasSpecial(thing.Num) : Tess::GPS->inventarItems[number] > 0;
    if (!hasIt) return;
    // A player in a locker can use all but grenades.
    if (avatar.isHide && !isUsedUp && avatar.itemUses.next() <= gameTime()) return tellToGetOut();
    if (!isUsedUp) return;
    const ItemDescObj& item = *(isRented ? Tess::IS->specItemDesc : Tess::IS->itemDesc)[number];
    const bool isForbidden = rules().traits().isDeathmatch && !item.availInDM;
    tellBattle(&BattleListener::message,
               isForbidden ? Localize::T("Not in this kind of battle") : Localize::T("No more of these in this life"), 2);
}

}

void ArmedPawn::ChoseFastInventar(int slot) {
    if (dead) return;
    slot = slot < 0 ? 9 : slot > 10 ? 0 : slot;
    const FastInventar item = inSlot(slot);
    if (isSeated && isOwn() && item.Num >= 0) return tellToGetOut();
    if ((item.is(InventarType::items) || item.is(InventarType::spec)) && !canUse(item)) return tellWhyNotUsed(*this, item);
    if (item.is(InventarType::items) && DoUseMagic(item.Num, 0)) UseItemMagic(item.Num);
    if (item.is(InventarType::spec)) DoUseSpec(item.Num);
    if (!item.is(InventarType::weapons)) return;
    const auto pickup = _weaponPickup.find(item.Num);
    const bool hasSkin = pickup != _weaponPickup.end() && pickup->second != -1;
    ChangeWeapon(item.Num, hasSkin ? -2 : -1);
    chosenFastInventar = slot;
}

FastInventar ArmedPawn::inSlot(int slot) const {
    return slot >= 0 && static_cast<size_t>(slot) < _inventory.size() ? _inventory[slot] : FastInventar::NONE;
}

void ArmedPawn::ChoseFastInventarWheel(int shift) {
    int slot = chosenFastInventar;
    for (int tries = 0; tries < 20; ++tries) {
        slot = (slot + shift + wheelSlots) % wheelSlots;
        if (slot == chosenFastInventar) return;
        if (!inSlot(slot).is(InventarType::weapons)) continue;
        ChoseFastInventar(slot);
        return;
    }
}

void ArmedPawn::ChangeWeaponSlot(int slot) {
    if (const FastInventar item = inSlot(slot); item.is(InventarType::weapons)) ChangeWeapon(item.Num, -2);
}

void ArmedPawn::ChoseFirstAvailWeapon() {
    const int gun = isZombie() || !Tess::IS ? -1 : Tess::IS->placeOfBestGun(_inventory);
    ChoseFastInventar(gun >= 0 ? gun : closeQuarters);
}

void ArmedPawn::drawWeapon() { chosenFastInventar >= 0 ? ChoseFastInventar(chosenFastInventar) : ChoseFirstAvailWeapon(); }

// In its hands

// The own player's weapons have the paints from his profile. For copies the stream tells the paint.
int ArmedPawn::paintOf(int weapon, int skinCode) const {
    if (!InventoryScript::findWeapon(weapon) || !Tess::GPS) return unpainted;
    const int paint = isOwn() ? Tess::IS->chosenPaint(weapon) : skinCode;
    return Tess::IS->isPaintFor(paint, weapon) ? paint : unpainted;
}

void ArmedPawn::ChangeWeapon(int weapon, int skinCode) {
    if (animator) animator->resetTrigger("Shoot");
    const Asset<Template> model = modelOf(weapon);
    const bool isSamePaint = skinCode == currentWeaponSkin || (isOwn() && skinCode == unpainted);
    if (isHide || (weapon == currentWeapon && isSamePaint && model == heldModel_)) return;
    heldModel_ = model;
    if (isOwn()) tellBattle(&BattleListener::weaponChanged);
    setAimMode(false);
    rechargingWeapon = false;
    if (weaponGOScript) weaponGOScript->putAway();
    weaponGOScript = {};
    if (weapon < 0 && hand_) hand_->putAway();
    currentWeapon = dead ? -1 : weapon;
    currentWeaponSkin = dead ? unpainted : paintOf(weapon, skinCode);
    const WeaponParamsObj* params = currentWeaponParams();
    if (animator) {
        animator->setInt("Weapon", params ? params->weaponType : 0);
        animator->setFloat("Reload", 0);
    }
    if (!params || !model || !CamerasOBJECT) return;
    weaponGOScript = copy(model, *CamerasOBJECT).getBelow<WeaponScript>(true);
    if (!weaponGOScript) return;
    weaponGOScript->weaponId = weapon;
    weaponGOScript->accuarcy = params->Accuracy;
    weaponGOScript->fatalDistance = params->fatalDistance;
    RedrawWeapon();
    if (hand_)
        weaponGOScript->HideWeapon(true);    // until showThrow() ends
    else
        weaponGOScript->Show();
    if (isPlayedHere()) nextShotTime = std::max(nextShotTime, gameTime() + weaponGOScript->drawTime());
}

// Zombies show claws instead of a melee weapon. The damage stays that of the weapon.
Asset<Template> ArmedPawn::modelOf(int weapon) const {
    const WeaponParamsObj* params = InventoryScript::findWeapon(weapon);
    if (!params) return {};
    const bool isBlade = params->weaponGroup == WeaponGroup::melee;
    return isBlade && isZombie() && config().claws ? config().claws : Tess::RM().charWeaponsGO[weapon];
}

const WeaponParamsObj* ArmedPawn::currentWeaponParams() const { return InventoryScript::findWeapon(currentWeapon); }

void ArmedPawn::RedrawWeapon() {
    if (!weaponGOScript) return;
    hold(*weaponGOScript);
    weaponGOScript->Paint(currentWeaponSkin);
}

void ArmedPawn::hold(WeaponScript& weapon) {
    weapon.holder = *this;
    weapon.SetView(view3face);
    if (Ref<Object> model = weapon.thirdPersonGO; view3face && model && weaponObjHand)
        model->setParent(weaponObjHand.get(), Reparent::resetPose);
    weapon.DressSkin(playerSkin, wearer());
}

bool ArmedPawn::aimsGun() const {
    const WeaponParamsObj* weapon = currentWeaponParams();
    return _aimMode && weapon && weapon->UsingBullets > 0;
}

void ArmedPawn::setAimMode(bool on) {
    if (on == _aimMode) return;
    const WeaponParamsObj* weapon = currentWeaponParams();
    _aimMode = on;
    _sniperMode = on && weapon && weapon->sniper;
    if (!on)
        zoom_value = fieldOfView;
    else if (_sniperMode)
        zoom_value = fieldOfViewZoom;
    else if (!weapon || weapon->UsingBullets != 0)
        zoom_value = fieldOfViewAim;
    if (weaponGOScript) {
        weaponGOScript->Aim(on);
        weaponGOScript->HideWeapon(_sniperMode || hand_);
    }
}

// Given and taken in a battle

void ArmedPawn::GetNewWeapon(int weapon, int rounds, int skinCode) {
    const WeaponParamsObj* known = InventoryScript::findWeapon(weapon);
    if (!known || (isZombie() && weapon != bomb)) return;
    const WeaponParamsObj& params = *known;
    const int slot = slotOfWeapon(weapon);
    FastInventar& place = _inventory[slot];
    if (place.is(InventarType::weapons) && place.Num == weapon && skinCode < 0) {
        bullets[weapon] = std::min(bullets[weapon] + rounds, params.maxAmount);
        return;
    }
    if (place.is(InventarType::weapons) && weapon != bomb) DropWeapon(place.Num);
    ballistics::Rounds loaded =
        ballistics::pickedUp(std::min(rounds, params.maxAmount), params.clipSize.empty() ? 0 : params.clipSize[0]);
    clips[weapon] = loaded.clip;
    bullets[weapon] = loaded.reserve;
    _weaponPickup[weapon] = skinCode;
    place = {InventarType::weapons, weapon};
    ChoseFastInventar(slot);
}

void ArmedPawn::GiveRandomWeapon() {
    const Asset<HideConfigObject> config = Tess::BCS ? Tess::BCS->getGameTypeConfig().as<HideConfigObject>() : nullptr;
    const WeaponParamsObj* gun = config ? InventoryScript::findWeapon(config->GetRandomIDGun()) : nullptr;
    if (gun) GetNewWeapon(gun->id, gun->maxAmount, -1);
}

void ArmedPawn::DropWeapon(int weapon) {
    const WeaponParamsObj* params = InventoryScript::findWeapon(weapon);
    if (!params || params->weaponGroup == WeaponGroup::special) return;
    Ref<Object> hand = animator ? animator->bone(Bone::rightHand) : nullptr;
    const Transform& place = hand ? hand->transform() : transform();
    realtime().create("WeaponDrop", place.position(), place.rotation(),
                      WeaponWorld::dropped(weapon, clips[weapon] + bullets[weapon]));
}

// A player's own weapon in the slot of the bomb comes back once the bomb is gone.
void ArmedPawn::RemoveWeapon(int weapon) {
    const bool isReplaced = weapon == bomb && isOwn() && Tess::IS && Tess::GPS;
    _inventory[slotOfWeapon(weapon)] = isReplaced ? ownWeaponsOf(*this)[bombSlot] : FastInventar::NONE;
    if (currentWeapon == weapon) ChoseFirstAvailWeapon();
}

bool ArmedPawn::hasWeapon(int weapon) const {
    return std::ranges::any_of(
        _inventory, [&](const FastInventar& item) { return item.is(InventarType::weapons) && item.Num == weapon; });
}

// Hidden weapons that no case contains belong to monsters and to the boss of an event.
bool ArmedPawn::canHold(int weapon) const {
    const WeaponParamsObj* params = InventoryScript::findWeapon(weapon);
    if (!params || weapon == bomb) return params;
    if (isZombie()) return params->weaponGroup == WeaponGroup::melee;
    return !params->hidden || params->caseType != CaseType::none || params == rules().bossWeapon();
}

void ArmedPawn::GiveLotOfDrop(const List<FastInventar>& weapons) {
    std::vector<int32_t> drop{static_cast<int32_t>(weapons.size())};
    for (const FastInventar& weapon : weapons) drop.push_back(weapon.Num);
    view()->call("_GiveLotOfDrop", view()->player(), drop);
}

// The master gives only the bomb, to an attacker who has none.
void ArmedPawn::_GiveLotOfDrop(const std::vector<int>& weapons, const CallInfo& info) {
    const bool isByOwner = !info.sender || info.sender->isLocal();
    const bool takesBomb = Tess::BCS && Tess::BCS->gameType == GameType::bomb && team == 0 && !hasWeapon(bomb);
    for (size_t i = 1; i < weapons.size() && isPlayedHere(); ++i) {
        const WeaponParamsObj* weapon = InventoryScript::findWeapon(weapons[i]);
        if (weapon && (isByOwner || (weapons[i] == bomb && takesBomb)))
            GetNewWeapon(weapon->id, (weapon->puckupAmount + 1) / 2, -1);
    }
}

// Fills ammunition and items up, for a new life or in the middle of one.
void ArmedPawn::renewItems() {
    usedSpec.clear();
    thrownByCards = 0;
    if (Tess::IS) itemUses.renew(Tess::IS->itemDesc, rules().traits().isDeathmatch);
}

void ArmedPawn::renewSupplies(bool isNewLife) {
    _weaponPickup.clear();
    renewItems();
    if (!isPlayedHere()) return;
    size_t count = Tess::IS ? Tess::IS->weaponParams.size() : 0;
    bullets.resize(count);
    clips.resize(count);
    for (size_t i = 0; i < count; ++i) {
        const WeaponParamsObj& weapon = *Tess::IS->weaponParams[i];
        bullets[i] = isNewLife ? weapon.initialAmount : std::max(bullets[i] - cardRounds, weapon.initialAmount);
        if (isNewLife && !weapon.clipSize.empty()) clips[i] = weapon.clipSize[weapon.currentClipSizeIndex];
    }
    cardRounds = 0;
}

// SetConfig() calls this again after each change of team; only rounds that weren't given yet are added.
void ArmedPawn::takeCardRounds(int rounds) {
    const int more = std::max(0, rounds - cardRounds);
    for (int& reserve : bullets) reserve += more;
    cardRounds += more;
}

}
