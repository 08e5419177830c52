#include "game/mapobjects/AmmoDrop.h"

#include "engine/graphics/Renderer.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/rules/BattleListener.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

namespace tess {

void AmmoDrop::describe(Describe<AmmoDrop>& box) {
    box.field("weaponGroup", &AmmoDrop::weaponGroup)
        .method("Activate", &AmmoDrop::Activate)
        .remote("_DestroyAmmo", &AmmoDrop::_DestroyAmmo, From::anyone);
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

void AmmoDrop::Activate(const Ref<ArmedPawn>& user) {
    constexpr size_t gunSlot = 1;
    constexpr float shownFor = 10;    // seconds
    if (!user || !user->isOwn()) return;
    const FastInventar& held = user->fastInventar()[gunSlot];
    const bool isWeapon = held.is(InventarType::weapons) && held.Num >= 0;
    const WeaponParamsObj* weapon = isWeapon ? Tess::IS->weaponParams[static_cast<size_t>(held.Num)].get() : nullptr;
    if (user->isZombie() || !weapon || weapon->weaponGroup != weaponGroup)
        return tellBattle(&BattleListener::message, Localize::ui_noUpAmmo, shownFor);
    user->GetNewBullets(weapon->puckupAmount);
    if (Tess::ASS4 && Tess::ASS4->pickupSounds.size() > 1)
        Tess::PlayClipAtPoint(Tess::ASS4->pickupSounds[1], transform().position(), 1, 1);
    DestroObj();
}

void AmmoDrop::DestroObj() {
    get<NetworkView>()->call("_DestroyAmmo", To::all);
    object().setActive(false);
}

void AmmoDrop::_DestroyAmmo(const CallInfo& info) {
    if (get<NetworkView>()->isMine() && ArmedPawn::mayTake(info, transform().position())) realtime().destroy(object());
}

}
