#include "game/weapons/MagicGrenade.h"

#include "engine/net/Realtime.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/NetGrenadeScript.h"

namespace tess {

namespace {

constexpr float armLength = 0.6f;

}

void MagicGrenade::describe(Describe<MagicGrenade>& item) {
    item.field("resourceName", &MagicGrenade::resourceName)
        .field("delay", &MagicGrenade::delay)
        .field("damage", &MagicGrenade::damage);
}

// The grenade starts in front of the eyes, so that it can't begin behind a near wall.
void MagicGrenade::Use(ArmedPawn& avatar, float instead) {
    const Ray look = avatar.getCamRay(false);
    const auto wall = physics::raycast(look.origin, look.direction, armLength, GameLayerMask::solid);
    Ref<Object> thrown = realtime().create(resourceName, wall ? look.origin : look.origin + look.direction * armLength,
                                           avatar.transform().rotation());
    Ref<NetGrenadeScript> grenade = thrown ? thrown->get<NetGrenadeScript>() : nullptr;
    if (!grenade) return;
    auto hit = make<DamageMessage>();
    hit->id_killer = avatar.onlineId;
    hit->team = avatar.team;
    hit->weaponType = WeaponType::Grenade;
    hit->damage = static_cast<int16_t>(instead != 0 ? instead : damage);
    hit->delay = dosePause();
    grenade->SetDamageParam(hit);
    grenade->Throw(look.direction * speed * thrown->get<RigidBody>()->mass());
}

}
