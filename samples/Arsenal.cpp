#include "samples/Arsenal.h"

#include "engine/assets/Bundle.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "game/core/CachedObject.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/BulletScript.h"

namespace tess::samples {

namespace {

constexpr int arsenal[] = {8, 1, 12, 13, 3, 2, 5, 4};
constexpr const char* projectiles[] = {"weapons/explosive_bullet", "weapons/freezing_bullet", "weapons/beam"};

}

void Arsenal::describe(Describe<Arsenal>& arsenal) {
    arsenal.method("Take", &Arsenal::Take).method("Shoot", &Arsenal::Shoot);
}

void Arsenal::sceneLoaded() {
    Tess::GPS->playerName = "you";
    for (int weapon : arsenal) Tess::GPS->inventarWeapons[static_cast<size_t>(weapon)] = 1;
    for (size_t slot = 0; slot < 3; ++slot) Tess::IS->fastInventar[slot] = {InventarType::weapons, arsenal[slot * 2]};
}

void Arsenal::update() {
    if (input::pressed(Key::B)) Shoot(projectiles[shot_++ % std::size(projectiles)]);
    const int step = input::pressed(Key::N) ? 1 : input::pressed(Key::M) ? -1 : 0;
    if (step == 0) return;
    constexpr int count = static_cast<int>(std::size(arsenal));
    shown_ = (shown_ + step + count) % count;
    Take(arsenal[shown_]);
}

void Arsenal::Shoot(const std::string& projectile) {
    if (!Tess::BCS || !Tess::BCS->ps) return;
    const Ray look = Tess::BCS->ps->getCamRay(false);
    const Vector3 from = look.at(1) - up * 0.2f;
    Object& made = CachedObject::Instantiate(findAsset<Template>(projectile), from, lookRotation(look.at(100) - from));
    Ref<BulletScript> bullet = made.get<BulletScript>();
    bullet->shooter = Tess::BCS->ps;
    bullet->shotPoint = look.at(100);
    auto hit = make<DamageMessage>();
    hit->damage = 60;
    hit->id_killer = Tess::BCS->ps->onlineId;
    hit->weaponType = WeaponType::Grenade;
    bullet->SetDamageParam(hit);
}

void Arsenal::Take(int weapon) {
    if (Tess::BCS && Tess::BCS->ps) Tess::BCS->ps->ChangeWeapon(weapon, -1);
}

}
