#include "game/weapons/NetGrenadeScript.h"

#include "engine/base/Clock.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/referee/delays.h"
#include "game/rules/Pawn.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/MagicGrenade.h"
#include "game/weapons/attacks.h"
#include "game/weapons/blast.h"

#include <algorithm>

namespace tess {

void NetFlashScript::describe(Describe<NetFlashScript>&) {}

void NetGrenadeScript::describe(Describe<NetGrenadeScript>& grenade) {
    grenade.field("detonateTime", &NetGrenadeScript::detonateTime)
        .field("isCollisionActivate", &NetGrenadeScript::isCollisionActivate)
        .field("explosion", &NetGrenadeScript::explosion)
        .field("explosionRadius", &NetGrenadeScript::explosionRadius)
        .method("SetDamageParam", &NetGrenadeScript::SetDamageParam)
        .method("Detonate", &NetGrenadeScript::Detonate)
        .method("DestroyGO", &NetGrenadeScript::DestroyGO)
        .remote("_Throw", &NetGrenadeScript::_Throw)
        .remote("_Explode", &NetGrenadeScript::_Explode)
        .remote("_destroyGO", &NetGrenadeScript::_destroyGO, From::anyone);
}

Ref<NetworkView> NetGrenadeScript::view() const { return get<NetworkView>(); }

// Flight

void NetGrenadeScript::created() {
    constexpr float launched = 31;    // metres a second
    const Ref<MagicGrenade> thrown = item();
    flight_.begin(*this, {.radius = explosionRadius,
                          .doesDamage = doesDamage(),
                          .leavesCloud = thrown && thrown->damage == 0,
                          .fastest = launchersOf(templateNameOf(*this)).empty() ? MagicGrenade::speed : launched,
                          .lasts = static_cast<double>(detonateTime)});
    if (view()->isMine()) invoke("Detonate", static_cast<float>(detonateTime));
    if (!view()->isMine() && mayVanish()) invoke("DestroyGO", 0);    // once its other components exist
}

// A flash needs no living thrower.
bool NetGrenadeScript::mayVanish() const { return !get<NetFlashScript>() && isOwnerDead(*view()); }

void NetGrenadeScript::DestroyGO() {
    object().setActive(false);
    view()->call("_destroyGO", view()->player());
}

// Any member can ask for this, so the thrower's client looks for itself.
void NetGrenadeScript::_destroyGO(const CallInfo&) {
    if (view()->isMine() && mayVanish()) realtime().destroy(object());
}

// None for what a weapon launches.
Ref<MagicGrenade> NetGrenadeScript::item() const {
    const std::string name = templateNameOf(*this);
    for (size_t i = 0; Tess::IS && i < Tess::IS->itemDesc.size(); ++i) {
        const Asset<Template> item = Tess::IS->gameItemsGO[static_cast<int>(i)];
        const Ref<MagicGrenade> grenade = item ? item->root().get<MagicGrenade>() : nullptr;
        if (grenade && grenade->resourceName == name) return grenade;
    }
    return {};
}

// Gas grenades have items without damage, but a card can give them some.
bool NetGrenadeScript::doesDamage() const {
    const Ref<MagicGrenade> grenade = item();
    if (!grenade || grenade->damage != 0) return true;
    const auto throwsIt = [&](const CardsParamObj::Effects& effect) {
        if (effect.Buff != CardsParamObj::TypeBuffs::UseItem || !effect.item) return false;
        const Asset<Template> thrown = Tess::IS->gameItemsGO[effect.item->id];
        return thrown && thrown->root().get<MagicGrenade>() == grenade;
    };
    return std::ranges::any_of(Tess::IS->cardParams,
                               [&](const auto& card) { return std::ranges::any_of(card->effects, throwsIt); });
}

void NetGrenadeScript::Throw(Vector3 impulse) { view()->call("_Throw", To::all, impulse); }

void NetGrenadeScript::_Throw(Vector3 impulse, const CallInfo&) { get<RigidBody>()->addImpulse(impulse); }

void NetGrenadeScript::collisionEntered(Collider&) {
    if (isCollisionActivate) Detonate();
}

// Explosion

void NetGrenadeScript::Detonate() {
    cancel("Detonate");
    if (!view()->isMine() || std::exchange(detonated, true)) return;
    const Ref<NetworkPlayer> owner = view()->player();
    const Ref<Pawn> thrower = owner ? owner->avatar.as<Pawn>() : nullptr;
    if (thrower && thrower->dead && failsWithThrower()) return realtime().destroy(object());
    // The other clients judge the hits by the place of the burst, so they hear of it first.
    const Vector3 middle = transform().position();
    view()->call("_Explode", To::all, middle, dm->delay, dm->id_killer, static_cast<int16_t>(dm->team));
    burst(middle);
    realtime().destroy(object());
}

void NetGrenadeScript::burst(Vector3 middle) { explode(middle, {.radius = explosionRadius, .blow = 1000}, *dm); }

// Another member may send this call for any place, again and again, and in the name of the other side.
void NetGrenadeScript::_Explode(Vector3 position, int16_t delay, int killer, int16_t team, const CallInfo& info) {
    if (flight_.burst(*this, position) && explosion && pawnOfSender(killer, info).as<ArmedPawn>()) {
        // Tells a gas cloud in the picture the thrower, his team, and the pause between two doses.
        const Ref<MagicGrenade> grenade = item();
        auto source = make<DamageMessage>();
        source->id_killer = killer;
        source->team = static_cast<int16_t>(flight_.side().value_or(team));
        source->delay = grenade ? grenade->dosePause() : delay;
        if (const Ref<ArmedPawn> jumper = flight_.jumper())
            jumper->startRoutine(showLater(explosion, position, source, jumper));
        else
            copy(explosion, position).sendDown("SetDamageParam", source);
    }
    object().setActive(false);
}

// The gas of an avatar that has jumped across the map waits until the avatar could have walked there.
Routine NetGrenadeScript::showLater(Asset<Template> gas, Vector3 place, Asset<DamageMessage> source, Ref<ArmedPawn> jumper) {
    constexpr float pause = 0.1f;    // seconds
    const float latest = gameTime() + static_cast<float>(delays::longestStall);
    while (jumper->hasJumped()) {
        if (jumper->dead || gameTime() > latest) co_return;
        co_await seconds(pause);
    }
    copy(gas, place).sendDown("SetDamageParam", source);
}

// A pawn sees the flash through free air, or past an obstacle right in front of the flash.
void NetFlashScript::burst(Vector3 middle) {
    constexpr float eyes = 1.5f, hiddenUpTo = 0.8f;
    std::vector<Ref<Pawn>> blinded;
    for (const Ref<Collider>& collider : physics::overlapSphere(middle, explosionRadius)) {
        const Ref<Pawn> pawn = collider->object().getInParents<Pawn>();
        if (!pawn || std::ranges::find(blinded, pawn) != blinded.end()) continue;
        blinded.push_back(pawn);
        const Vector3 from = pawn->transform().position() + up * eyes, way = middle - from;
        const auto wall = physics::raycast(from, way, glm::length(way), GameLayerMask::solid);
        if (!wall || wall->distance > hiddenUpTo * glm::length(way)) pawn->object().send("ApplyFlash", middle);
    }
}

bool NetFlashScript::hasBlinded(Vector3 eyes, Vector3 flash, const Ref<NetworkPlayer>& member) {
    constexpr float rounding = 0.1f;    // metres
    return std::ranges::any_of(flights().of(member ? member->number() : 0, steadyTime()), [&](const auto& flight) {
        return !flight->doesDamage && flight->middle() && glm::distance(*flight->middle(), flash) < rounding &&
               glm::distance(eyes, flash) < flight->radius + delays::copyError;
    });
}

}
