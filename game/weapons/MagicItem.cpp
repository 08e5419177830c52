#include "game/weapons/MagicItem.h"

#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/weapons/ArmedPawn.h"
#include "game/world/ItemPropsScript.h"

namespace tess {

namespace {

constexpr LayerMask blocksDevices = GameLayerMask::itemsAndSoid | layerBits(GameLayer::Player, GameLayer::Monster,
                                                                            GameLayer::Spectator, GameLayer::WeaponDrop);
constexpr float reach = 2.5f;    // metres up to the wall for a device that hangs on it

void playFor(const ArmedPawn& avatar, List<Asset<AudioClip>> AssetBundle4::* sounds, size_t number) {
    if (Tess::ASS4 && number < (*Tess::ASS4.*sounds).size())
        Tess::PlayClipAtPoint((*Tess::ASS4.*sounds)[number], avatar.transform().position(), 1, 1);
}

// Nothing is used up, so the player reads why.
bool refuse(const ArmedPawn& avatar, const std::string& why) {
    if (avatar.isOwn()) tellBattle(&BattleListener::message, why, 2);
    return false;
}

}

void MagicItem::describe(Describe<MagicItem>& item) {
    item.field("resourceName", &MagicItem::resourceName)
        .field("check", &MagicItem::check)
        .field("checkDown", &MagicItem::checkDown)
        .field("distForward", &MagicItem::distForward)
        .field("radius", &MagicItem::radius)
        .field("amount", &MagicItem::amount);
}
void MagicAmmo::describe(Describe<MagicAmmo>&) {}
void MagicAmmoKit::describe(Describe<MagicAmmoKit>&) {}
void MagicHealth::describe(Describe<MagicHealth>&) {}

// Devices

bool MagicItem::canUse(const ArmedPawn& avatar) const {
    Ref<ItemPropsScript> properties = get<ItemPropsScript>();
    if (!properties || properties->placeType != ItemPlaceType::onFloor) return true;
    const Transform& body = avatar.transform();
    auto ground = physics::raycast(body.position() + body.forward() * 0.5f, -up, 4, GameLayerMask::solid);
    return !ground || layerBit(ground->collider->object().root().layer()) & GameLayerMask::solid;
}

bool MagicItem::hasRoom(const ArmedPawn& avatar) const {
    if (!check) return true;
    const Vector3 feet = avatar.transform().position(), ahead = avatar.transform().forward();
    return !physics::raycast(feet + up * 0.2f, ahead, distForward, blocksDevices) &&
           (!checkDown || physics::raycast(feet + up + ahead, -up, distForward, blocksDevices)) &&
           !physics::anyInSphere(feet + ahead * distForward + up, radius, blocksDevices);
}

bool MagicItem::Use(ArmedPawn& avatar, float) {
    Ref<ItemPropsScript> properties = get<ItemPropsScript>();
    Vector3 place = avatar.transform().position() + avatar.transform().forward() * distForward;
    std::optional<RayHit> wall;
    if (properties && properties->placeType == ItemPlaceType::onAnyCube) {
        const Ray look = avatar.getCamRay(false);
        wall = physics::raycast(look.origin, look.direction, reach, GameLayerMask::solid);
        if (!wall) return false;
        place = wall->point;
    } else if (!hasRoom(avatar)) {
        return refuse(avatar, Localize::ui_can_not_be_set);
    }
    Ref<Object> device = realtime().create(resourceName, place);
    if (!device) return false;
    playFor(avatar, &AssetBundle4::mountSounds, 0);
    if (wall) device->transform().setRotation(lookRotation(wall->normal));
    device->sendRequired("SetOwner", Ref<ArmedPawn>(avatar));
    return true;
}

// Supplies

bool MagicAmmo::helps(const ArmedPawn& avatar) const { return avatar.hasLimitedAmmo() && avatar.needsBullets(); }

bool MagicAmmo::Use(ArmedPawn& avatar, float instead) {
    if (!helps(avatar)) return refuse(avatar, Localize::T("You have enough ammunition"));
    avatar.GetNewBullets(amountOr(instead));
    playFor(avatar, &AssetBundle4::pickupSounds, 1);
    return true;
}

bool MagicHealth::helps(const ArmedPawn& avatar) const { return avatar.health < avatar.maxHealth; }

bool MagicHealth::Use(ArmedPawn& avatar, float instead) {
    if (!helps(avatar)) return refuse(avatar, Localize::T("You are not hurt"));
    playFor(avatar, &AssetBundle4::pickupSounds, 0);
    avatar.AddHealth(amountOr(instead), 0);
    return true;
}

}
