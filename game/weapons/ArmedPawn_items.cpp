#include "engine/animation/Animator.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/core/packs.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/MagicGrenade.h"
#include "game/weapons/MagicItem.h"
#include "game/weapons/WeaponScript.h"
#include "game/weapons/WeaponWorld.h"
#include "game/world/ItemPropsScript.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>
#include <functional>

// Items that an avatar uses up, devices that it puts down, and weapons that it picks up.
namespace tess {

namespace {

constexpr int refused = 2;
constexpr float throwTime = 1;    // seconds until the hand lets go, as in the clips of the throw

template<class Component>
Ref<Component> on(const Asset<Template>& item) {
    return item ? item->root().get<Component>() : nullptr;
}

Asset<Template> itemTemplate(int item) { return Tess::IS ? Tess::IS->gameItemsGO[item] : nullptr; }

Asset<Template> specialTemplate(int item) {
    const bool known = Tess::ASS3 && item >= 0 && static_cast<size_t>(item) < Tess::ASS3->specItemsGO.size();
    return known ? Tess::ASS3->specItemsGO[item] : nullptr;
}

bool isAllowed(const ItemDescObj& item) { return item.availInDM || !rules().traits().isDeathmatch; }

// True if a use of the item creates this networked thing.
bool creates(const Asset<Template>& item, const std::string& thing) {
    const Ref<MagicGrenade> grenade = on<MagicGrenade>(item);
    const Ref<MagicItem> device = on<MagicItem>(item);
    return (grenade && grenade->resourceName == thing) || (device && device->resourceName == thing);
}

// The shortest time between two uses of such items by a card, in seconds; 0: no card uses them.
float pauseOfCards(const std::function<bool(const ItemDescObj&)>& isSuch) {
    float pause = 0;
    for (const Asset<CardsParamObj>& card : Tess::IS->cardParams) {
        for (const CardsParamObj::Effects& effect : card->effects) {
            if (effect.Buff != CardsParamObj::TypeBuffs::UseItem || !effect.item || !isSuch(*effect.item)) continue;
            const float cooldown = std::min(effect.startCooldown, effect.finishCooldown);
            pause = pause > 0 ? std::min(pause, cooldown) : cooldown;
        }
    }
    return pause;
}

}

// Usable items

// Items marked `damn` are for zombies, all others for people.
bool ArmedPawn::mayUse(const ItemDescObj& item) const {
    if (item.damn) return isZombie();
    return team == 1 || !rules().traits().hasZombies;
}

bool ArmedPawn::canUse(const FastInventar& item) const {
    if (isSeated) return false;
    if (item.is(InventarType::spec)) return canUseSpec(item.Num);
    if (!Tess::IS || !item.is(InventarType::items) || item.Num < 0) return false;
    const size_t number = static_cast<size_t>(item.Num);
    const Asset<Template> what = itemTemplate(item.Num);
    return number < Tess::IS->itemDesc.size() && mayUse(*Tess::IS->itemDesc[number]) && itemCnt(item.Num) > 0 &&
           itemUses.next() <= gameTime() && ((on<MagicGrenade>(what) && !isHide) || on<MagicItem>(what));
}

int ArmedPawn::itemCnt(int item) const {
    const bool known = Tess::GPS && item >= 0 && static_cast<size_t>(item) < Tess::GPS->inventarItems.size();
    return known ? itemUses.left(item, Tess::GPS->inventarItems[item]) : 0;
}

int ArmedPawn::UseItemMagic(int item) { return itemUses.take(item, gameTime()) ? Tess::IS->UseItem(item) : refused; }

// The camera of a rider is behind the vehicle, and a grenade would start there.
bool ArmedPawn::DoUseMagic(int item, float value) {
    if (isSeated) return false;
    const Asset<Template> what = itemTemplate(item);
    if (on<MagicGrenade>(what)) {
        if (isHide) return false;    // it would fly through the closed door
        view()->call("_UseItemMagic", To::all, item);
        startRoutine(_ThrowGrenade(what, value));
        return true;
    }
    const Ref<MagicItem> magic = on<MagicItem>(what);
    if (!magic || !magic->Use(*this, value)) return false;
    view()->call("_UseItemMagic", To::all, item);
    return true;
}

void ArmedPawn::UseGrenade() {
    const auto grenade = std::ranges::find_if(_inventory, [](const FastInventar& item) {
        return item.is(InventarType::items) && on<MagicGrenade>(itemTemplate(item.Num));
    });
    if (grenade != _inventory.end()) DoUseMagic(grenade->Num, 0);
}

void ArmedPawn::_UseItemMagic(int item, const CallInfo&) {
    const Asset<Template> what = itemTemplate(item);
    // After a stall, the calls of several medkits come at once. So only their number in a life counts.
    const Ref<MagicHealth> medkit = on<MagicHealth>(what);
    if (medkit && !isPlayedHere() && itemUses.take(item, itemUses.next())) seeHealing(medkit->amount);
    if (!on<MagicGrenade>(what)) return;
    if (animator) animator->setTrigger("IsGrenade");
    if (throwingHand && CamerasOBJECT && !hand_) startRoutine(showThrow(what));
}

// Bots have only cards.
bool ArmedPawn::takeThing(const std::string& thing, bool hasTurned) {
    if (!Tess::IS || !Tess::ASS3) return true;
    if (thing == "WeaponDrop") return true;    // a weapon that the avatar lets fall needs no item
    const auto brings = [&](const ItemDescObj& item) {
        return (hasTurned || mayUse(item)) && creates(itemTemplate(item.id), thing);
    };
    for (const Asset<ItemDescObj>& item : Tess::IS->itemDesc) {
        if (!bot && brings(*item) && itemUses.take(item->id, itemUses.next())) return true;
    }
    for (const Asset<ItemDescObj>& item : Tess::IS->specItemDesc) {
        const bool isRented = !bot && isAllowed(*item) && creates(specialTemplate(item->id), thing);
        if (isRented && usedSpec.insert(item->id).second) return true;
    }
    const float pause = pauseOfCards(brings);
    if (pause <= 0 || static_cast<float>(thrownByCards) * pause > gameTime() - spawnTime) return false;
    ++thrownByCards;
    return true;
}

// Shows the throwing hand with the grenade, on all clients.
Routine ArmedPawn::showThrow(Asset<Template> item) {
    const Ref<WeaponScript> gun = weaponGOScript;
    hand_ = copy(throwingHand, *CamerasOBJECT).getBelow<WeaponScript>(true);
    hold(*hand_);
    hand_->Show();
    if (gun && view3face) gun->HideWeapon(true);    // in first person _ThrowGrenade() holsters the gun
    const Ref<Object> palm = (view3face ? hand_->thirdPersonGO : hand_->firstPersonGO)->findBelow("Palm");
    const Ref<Object> grenade = copy(item, *palm);
    grenade->setLayerOfAll(palm->layer());
    co_await seconds(throwTime);
    if (grenade) destroy(grenade);
    co_await seconds(throwTime / 2);
    if (hand_) hand_->putAway();
    hand_ = {};
    if (!weaponGOScript) co_return;
    weaponGOScript->HideWeapon(_sniperMode);
    if (weaponGOScript != gun) weaponGOScript->Show();
}

// Holsters the gun for the throw and draws it again.
Routine ArmedPawn::_ThrowGrenade(Asset<Template> item, float damage) {
    nextShotTime = gameTime() + 2.2f;
    setAimMode(false);
    if (weaponGOScript) weaponGOScript->Holster();
    co_await seconds(throwTime);
    if (!dead && !isHide && !isSeated) on<MagicGrenade>(item)->Use(*this, damage);
    co_await seconds(1);
    if (weaponGOScript) weaponGOScript->Show();
}

// Rented devices, each once in a life

bool ArmedPawn::canUseSpec(int item) const {
    if (!on<MagicItem>(specialTemplate(item)) || usedSpec.contains(item) || !Tess::GPS->hasSpecial(item)) return false;
    return isAllowed(*Tess::IS->specItemDesc[item]);
}

void ArmedPawn::DoUseSpec(int item) {
    if (!canUseSpec(item) || !grounded) return;
    Ref<MagicItem> magic = on<MagicItem>(specialTemplate(item));
    if (!CanPlace(magic->get<ItemPropsScript>()) || !magic->canUse(*this)) {
        if (isOwn()) tellBattle(&BattleListener::message, Localize::ui_can_not_be_set, 2);
        return;
    }
    if (magic->Use(*this)) usedSpec.insert(item);
}

bool ArmedPawn::CanPlace(const Ref<ItemPropsScript>& item) const {
    if (!item || item->magicItem || item->placeType != ItemPlaceType::onFloor) return true;
    if (!grounded || (Tess::WHS && !Tess::WHS->canMount(transform().position(), rules().protectedPlaces(team))))
        return false;
    const Vector3 ahead = transform().position() + transform().forward() + controller->center();
    return physics::raycast(ahead, -up, 0.6f * controller->height(), GameLayerMask::solid).has_value();
}

void ArmedPawn::ClearSpec() {
    for (const Ref<Object>& item : std::exchange(ownedSpec, {})) {
        if (!item) continue;
        if (Ref<NetworkView> network = item->get<NetworkView>(); network && network->isMine())
            realtime().destroy(*item);
        else
            destroy(item);
    }
}

// Weapons on the ground

void ArmedPawn::triggerStayed(Collider& other) {
    if (_touchWeapon || !isPlayedHere() || dead || isZombie()) return;
    Ref<WeaponWorld> weapon = other.object().getInParents<WeaponWorld>();
    if (!weapon || !weapon->canPickup(*this)) return;
    if (!bot)
        _touchWeapon = weapon;
    else if (!hasLoadedGun())
        weapon->Pickup(*this);
}

void ArmedPawn::triggerLeft(Collider& other) {
    if (_touchWeapon && _touchWeapon->owner() == other.object().root()) _touchWeapon = {};
}

bool ArmedPawn::hasLoadedGun() const {
    const FastInventar gun = inSlot(firstGun);
    return gun.is(InventarType::weapons) && (!hasLimitedAmmo() || clips[gun.Num] + bullets[gun.Num] > 0);
}

int ArmedPawn::touchedWeapon() const { return _touchWeapon && !isZombie() ? _touchWeapon->weaponId : -1; }

void ArmedPawn::PickupItemTrigger() {
    if (Ref<WeaponWorld> weapon = std::exchange(_touchWeapon, {}); weapon && !isZombie()) weapon->Pickup(*this);
}

}
