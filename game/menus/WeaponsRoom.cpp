#include "game/menus/WeaponsRoom.h"

#include "engine/base/Clock.h"
#include "engine/scene/Template.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"

#include <algorithm>

namespace tess {

void WeaponsRoom::describe(Describe<WeaponsRoom>& room) {
    room.field("place", &WeaponsRoom::place).field("turntable", &WeaponsRoom::turntable).field("model", &WeaponsRoom::model);
}

void WeaponsRoom::open(bool isOpen) {
    place->setActive(isOpen);
    yaw_ = fromItsSide;
}

void WeaponsRoom::onSelectWeapon(int weapon) {
    weaponId_ = weapon;
    original_ = {};
    model->mesh = {};
    const int skin = Tess::GPS->weaponsCurrentSkin[static_cast<size_t>(weapon)];
    const auto& skins = Tess::IS->weaponSkins;
    const bool fits = skin >= 0 && static_cast<size_t>(skin) < skins.size() &&
                      skins[static_cast<size_t>(skin)]->weaponParams == Tess::IS->weaponParams[static_cast<size_t>(weapon)];
    skinId_ = fits ? skin : -1;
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
    if (weaponId_ < 0 || original_) return;
    const Asset<Template> weapon = Tess::RM().charWeaponsGO[weaponId_];
    if (!weapon) return;    // its bundle is on the way
    original_ = weapon->root().getBelow<MeshRenderer>(true);
    if (!original_ || !original_->mesh) return;
    model->mesh = original_->mesh;
    constexpr float length = 1.9f;
    const Bounds bounds = model->mesh->bounds();
    const float scale = length / std::max({bounds.size.x, bounds.size.y, bounds.size.z, 0.1f});
    model->transform().setLocalScale(Vector3(scale));
    model->transform().setLocalPosition(-bounds.center * scale);
    dress();
}

}
