#include "game/weapons/WeaponWorld.h"

#include "engine/base/Random.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/scene/layers.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "game/server/ServerScript.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/WeaponScript.h"
#include "game/weapons/attacks.h"

namespace tess {

namespace {

constexpr float fallSpeed = 5, deepest = 50, thickness = 0.06f;    // metres

// The master lays weapons out. Other members' weapons come from their avatars, or a member could fill others' view with them.
bool mayLie(const NetworkView& view) {
    const bool isKnown = view.isMine() || view.wasHereFirst() || !view.player() || view.player()->isMaster();
    return isKnown || bringerOf(view, "WeaponDrop");
}

}

void WeaponWorld::describe(Describe<WeaponWorld>& weapon) {
    weapon.field("destroyDelay", &WeaponWorld::destroyDelay)
        .field("freezPickupTime", &WeaponWorld::freezPickupTime)
        .field("weaponId", &WeaponWorld::weaponId)
        .method("DestroyDelay", &WeaponWorld::DestroyDelay)
        .remote("_DestroyToOwner", &WeaponWorld::_taken, From::anyone);
}

void WeaponWorld::start() {
    if (!mayLie(*get<NetworkView>())) return object().setActive(false);
    pickedupTime = gameTime() + freezPickupTime;
    weaponList.push_back(*this);
    const auto data = get<NetworkView>()->data.as<std::vector<int>>({});    // weapon, paint, rounds; a fourth one: it stays
    if (data.size() >= 3) {
        _skin = data[1];
        _bullets = data[2];
        isLaidOut_ = data.size() > 3;
        if (isLaidOut_) destroyDelay = -1;
        DropWeapon(data[0]);
    }
    const Vector3 here = transform().position();
    const auto below = physics::raycast(here, -up, deepest, GameLayerMask::solid);
    ground_ = below ? below->point.y + thickness : here.y;
    transform().setRotation(Vector3(0, transform().angles().y, 0));
    if (destroyDelay > 0 && get<NetworkView>()->isMine()) invoke("DestroyDelay", destroyDelay);
    if (Ref<ArmedPawn> own = ArmedPawn::own()) ChangeMaterial(own->isZombie());
}

void WeaponWorld::update() {
    Vector3 place = transform().position();
    if (place.y <= ground_) return;
    place.y = std::max(ground_, place.y - fallSpeed * frameTime());
    transform().setPosition(place);
}

void WeaponWorld::destroyed() { weaponList.remove(*this); }

// Looks

void WeaponWorld::DropWeapon(int weapon) {
    weaponId = weapon;
    Asset<Template> held = Tess::RM().charWeaponsGO[weapon];
    Ref<WeaponScript> script = held ? held->root().get<WeaponScript>() : nullptr;
    if (!script || !script->thirdPersonGO) return;
    model_ = copy(*script->thirdPersonGO, object());
    model_->transform().setLocalPosition(zero);
    model_->transform().setLocalAngles({0, static_cast<float>(randomInt(0, 360)), 90});    // the weapon lies on its side
    model_->setLayerOfAll(layerByName("WeaponDrop"));
    if (Ref<Object> muzzle = model_->findBelow("ShootPoint")) muzzle->setActive(false);
    if (_skin < 0) return;
    for (const Ref<Renderer>& renderer : model_->getAllBelow<Renderer>())
        renderer->setMaterial(Tess::RM().weaponSkins[_skin]);
}

void WeaponWorld::ChangeMaterial(bool plain) {
    Ref<Renderer> renderer = model_ ? model_->get<Renderer>() : nullptr;
    if (!renderer) return;
    const Asset<Material> lined = Tess::GPS ? Tess::GPS->waponRimOutLineMat : nullptr;
    renderer->material()->outline = plain ? Color(0, 0, 0, 0) : lined ? lined->outline : Color(1, 1, 1, 1);
}

void WeaponWorld::_ChangeMaterial(bool plain) {
    for (const Ref<WeaponWorld>& weapon : weaponList) weapon->ChangeMaterial(plain);
}

// Taking the weapon

bool WeaponWorld::canPickup(const ArmedPawn& avatar) const { return gameTime() >= pickedupTime && avatar.canHold(weaponId); }

void WeaponWorld::Pickup(ArmedPawn& avatar) {
    if (gameTime() >= pickedupTime) ask(avatar);
}

void WeaponWorld::give(ArmedPawn& avatar) {
    // The master that laid the weapon out has told its own rounds. Each finder gets as many as he has bought himself.
    const WeaponParamsObj* weapon = isLaidOut_ ? InventoryScript::findWeapon(weaponId) : nullptr;
    avatar.GetNewWeapon(weaponId, weapon ? weapon->initialAmount : _bullets, _skin);
    if (!avatar.bot && Tess::SS) Tess::SS->SendStat("Weapon pickup " + std::to_string(weaponId));
}

void WeaponWorld::DestroyDelay() {
    if (get<NetworkView>()->isMine()) realtime().destroy(object());
}

}
