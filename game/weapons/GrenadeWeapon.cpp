#include "game/weapons/GrenadeWeapon.h"

#include "engine/net/Realtime.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/NetGrenadeScript.h"

namespace tess {

void GrenadeWeapon::describe(Describe<GrenadeWeapon>&) {}
void PTURSWeapon::describe(Describe<PTURSWeapon>&) {}
void WeaponRPGScript::describe(Describe<WeaponRPGScript>& launcher) {
    launcher.method("ReRocket", &WeaponRPGScript::ReRocket);
}

Ref<Object> GrenadeWeapon::launch(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit) {
    if (!projectile || !holder || !holder->runsHere()) return {};
    Ref<Object> made = realtime().create(projectile->root().name(), shot.from, lookRotation(shot.target - shot.from));
    if (made) made->sendRequired("SetDamageParam", hit);
    return made;
}

void GrenadeWeapon::CreateBullet(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit) {
    constexpr float impulse = 300, lift = 33;    // the grenade crosses the line of sight after 20 m
    Ref<Object> made = launch(projectile, shot, hit);
    Ref<NetGrenadeScript> grenade = made ? made->get<NetGrenadeScript>() : nullptr;
    if (grenade) grenade->Throw(made->transform().forward() * impulse + up * lift);
}

void PTURSWeapon::CreateBullet(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit) {
    bullet = launch(projectile, shot, hit);
}

void WeaponRPGScript::WeaponShot(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit) {
    constexpr float emptyTime = 0.6f;
    WeaponScript::WeaponShot(projectile, shot, hit);
    showRocket(false);
    cancel("ReRocket");
    invoke("ReRocket", emptyTime);
}

void WeaponRPGScript::showRocket(bool on) {
    for (const Ref<Object>& model : {firstPersonGO, thirdPersonGO}) {
        if (Ref<Object> rocket = model ? model->findBelow("Rocket") : nullptr) rocket->setActive(on);
    }
}

}
