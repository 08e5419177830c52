#include "game/menus/WeaponsRoom.h"

#include "engine/base/Clock.h"
#include "engine/graphics/Material.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "engine/ui/EventListener.h"
#include "game/core/Tess.h"
#include "game/menus/MainMenu.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"

#include <algorithm>

namespace tess {

void WeaponsRoom::describe(Describe<WeaponsRoom>& room) {
    room.field("place", &WeaponsRoom::place)
        .field("turntable", &WeaponsRoom::turntable)
        .field("model", &WeaponsRoom::model)
        .property("weaponId", &WeaponsRoom::weaponId, &WeaponsRoom::onSelectWeapon)
        .property("skinId", &WeaponsRoom::skinId, &WeaponsRoom::ChangeSkin);
}

Ref<WeaponsRoom> WeaponsRoom::openFor(Object& page) {
    constexpr float degreesAPixel = 0.5f;
    Ref<WeaponsRoom> room = world().first<WeaponsRoom>();
    if (!room) return {};
    EventListener::of(page).onDrag = [room](Vector2 pixels) {
        if (room) room->turn(-pixels.x * degreesAPixel);
    };
    room->place->setActive(true);
    room->face();
    if (Ref<MainMenu> menu = Tes2Menu::instance().as<MainMenu>())
        menu->HiddeModels(static_cast<int>(menu->roomCharacter.size()));
    return room;
}

void WeaponsRoom::close() {
    place->setActive(false);
    if (!Tess::GPS) return;    // the program is ending
    if (Ref<MainMenu> menu = Tes2Menu::instance().as<MainMenu>()) menu->dressRoom();
}

// Weapons are shown from the side, and other things from the front.
void WeaponsRoom::face() { yaw_ = thing_.is(InventarType::weapons) ? 105 : 25; }

void WeaponsRoom::show(const FastInventar& thing) {
    const bool isOfAnotherKind = thing.Type != thing_.Type;
    thing_ = thing;
    if (isOfAnotherKind) face();
    original_ = {};
    model->mesh = {};
    skinId_ = -1;
    if (weaponId() < 0) return;
    skinId_ = Tess::IS->chosenPaint(weaponId());
}

void WeaponsRoom::ChangeSkin(int skin) {
    skinId_ = std::max(skin, -1);
    if (original_) dress();
}

void WeaponsRoom::dress() {
    const Asset<Material> skin = skinId_ >= 0 ? Tess::RM().weaponSkins[skinId_] : nullptr;
    model->setMaterial(skin ? skin : original_->sharedMaterial());
}

void WeaponsRoom::update() {
    Transform& pose = turntable->transform();
    pose.setLocalRotation(nlerp(pose.localRotation(), rotationFromAngles({0, yaw_, 0}), clamp01(5 * frameTime())));
    if (thing_.Num < 0 || thing_.Type < 0 || original_) return;
    const bool isWeapon = thing_.is(InventarType::weapons);
    const Asset<Template> found = isWeapon ? Tess::RM().charWeaponsGO[thing_.Num] : Tess::IS->gameItemsGO[thing_.Num];
    if (!found) return;    // the thing's bundle is still loading
    original_ = found->root().getBelow<MeshRenderer>(true);
    if (!original_ || !original_->mesh) return;
    model->mesh = original_->mesh;
    const float length = isWeapon ? 1.9f : 0.8f;
    const Bounds bounds = model->mesh->bounds();
    const float scale = length / std::max({bounds.size.x, bounds.size.y, bounds.size.z, 0.1f});
    model->transform().setLocalScale(Vector3(scale));
    model->transform().setLocalPosition(-bounds.center * scale);
    dress();
}

}
