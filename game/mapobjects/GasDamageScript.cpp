#include "game/mapobjects/GasDamageScript.h"

#include "engine/net/NetworkView.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/weapons/ArmedPawn.h"

namespace tess {

namespace {

constexpr float shortestDelay = 0.25f;    // a thrower can't set a shorter one

}

void GasDamageScript::describe(Describe<GasDamageScript>& gas) {
    gas.field("delay", &GasDamageScript::delay)
        .field("damage", &GasDamageScript::damage)
        .field("radiation", &GasDamageScript::radiation)
        .field("slowMo", &GasDamageScript::slowMo)
        .field("notDestroy", &GasDamageScript::notDestroy)
        .field("timeAction", &GasDamageScript::timeAction)
        .field("team", &GasDamageScript::team)
        .field("weaponType", &GasDamageScript::weaponType)
        .method("SetDamageParam", &GasDamageScript::SetDamageParam);
}

void GasDamageScript::start() {
    if (timeAction != -1) destroy(owner(), timeAction);
}

void GasDamageScript::SetDamageParam(const Asset<DamageMessage>& source) {
    team = source->team;
    killer_ID = source->id_killer;
    if (source->delay > 0) delay = std::max(shortestDelay, static_cast<float>(source->delay) * 0.01f);
}

void GasDamageScript::triggerStayed(Collider& other) {
    const Ref<Pawn> pawn = other.object().getInParents<Pawn>();
    if (pawn && !pawn->dead && pawn->runsHere()) treat(*pawn);
}

void GasDamageScript::treat(Pawn& pawn) {
    const Ref<NetworkView> view = pawn.view();
    const bool heals = radiation && pawn.team == 0, isThrower = view && view->id == killer_ID;
    if (!heals && (isThrower ? team != -1 : rules().areMates(team, pawn.team))) return;
    if (slowMo && !heals) pawn.object().send("SetSlowMove");    // lasts for a moment, so each step renews it
    float& next = nextDamage[view ? view->id : 0];
    if (gameTime() < next) return;
    next = gameTime() + (heals ? 2 * delay : delay);
    if (heals) {
        if (const Ref<ArmedPawn> avatar = Ref<Pawn>(pawn).as<ArmedPawn>()) avatar->AddHealth(damage, 0);
        return;
    }
    auto dose = make<DamageMessage>();
    dose->damage = static_cast<int16_t>(damage);
    dose->id_killer = killer_ID;
    dose->weaponType = weaponType;
    dose->team = team;
    dose->damagePos = pawn.transform().position() + up;
    dose->damageDir = up;
    pawn.object().send("ApplyDamage", dose);
}

}
