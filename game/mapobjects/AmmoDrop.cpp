#include "game/mapobjects/AmmoDrop.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

namespace tess {

void AmmoDrop::describe(Describe<AmmoDrop>& box) {
    box.field("weaponGroup", &AmmoDrop::weaponGroup)
        .method("Activate", &AmmoDrop::Activate)
        .remote("_DestroyAmmo", &AmmoDrop::_taken, From::anyone);
}

void AmmoDrop::start() { teamChanged(-1); }

void AmmoDrop::teamChanged(int) {
    if (const Ref<ArmedPawn> own = ArmedPawn::own()) ChangeMaterial(own->isZombie());
}

void AmmoDrop::ChangeMaterial(bool plain) const {
    const Ref<Renderer> renderer = object().getBelow<Renderer>(true);
    if (!renderer) return;
    const Asset<Material> lined = Tess::GPS ? Tess::GPS->ammoRimOutLineMat : nullptr;
    renderer->material()->outline = plain ? Color(0, 0, 0, 0) : lined ? lined->outline : Color(1, 1, 1, 1);
}

const WeaponParamsObj* AmmoDrop::gunOf(ArmedPawn& avatar) const {
    constexpr size_t gunSlot = 1;
    const FastInventar& held = avatar.fastInventar()[gunSlot];
    if (!held.is(InventarType::weapons) || held.Num < 0) return nullptr;
    const WeaponParamsObj* weapon = Tess::IS->weaponParams[static_cast<size_t>(held.Num)].get();
    return weapon->weaponGroup == weaponGroup ? weapon : nullptr;
}

void AmmoDrop::Activate(const Ref<ArmedPawn>& user) {
    constexpr float shownFor = 10;    // seconds
    if (!user || !user->isOwn()) return;
    if (user->isZombie() || !gunOf(*user)) return tellBattle(&BattleListener::message, Localize::ui_noUpAmmo, shownFor);
    ask(*user);
}

void AmmoDrop::give(ArmedPawn& avatar) {
    const WeaponParamsObj* weapon = gunOf(avatar);
    if (!weapon) return;
    avatar.GetNewBullets(weapon->puckupAmount);
    if (Tess::ASS4 && Tess::ASS4->pickupSounds.size() > 1)
        Tess::PlayClipAtPoint(Tess::ASS4->pickupSounds[1], transform().position(), 1, 1);
}

}
