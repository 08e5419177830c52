/*
 * Steers a guided missile on the client that owns its view and ends it on every client. There,
 * update() turns the missile toward the point the camera looks at and moves it on, until a
 * collision or the time limit calls Explode(). That sends _Explode to all, which stops each copy
 * and shows the burst, and then deals the damage. RocketPTURS creates the missile and hands it the
 * damage message.
 */
#include "game/weapons/NetRocketScript.h"

#include "engine/graphics/Camera.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/blast.h"

#include <utility>

namespace tess {

namespace {

constexpr LayerMask leadsMissiles = GameLayerMask::solid | GameLayerMask::other_objects | layerBit(GameLayer::Editor);
constexpr float sight = 1000, agility = 5;    // metres; share of the turn made up in a second
constexpr float longestFlight = 15;           // seconds; then the launcher can fire again

}

// invoke(), call() and sendRequired() find these methods by the strings given here, so a new name
// has to change in both places.
void NetRocketScript::describe(Describe<NetRocketScript>& missile) {
    missile.field("flySpeed", &NetRocketScript::flySpeed)
        .field("explosionRadius", &NetRocketScript::explosionRadius)
        .field("explosion", &NetRocketScript::explosion)
        .field("rocketView", &NetRocketScript::rocketView)
        .method("SetDamageParam", &NetRocketScript::SetDamageParam)
        .method("Explode", &NetRocketScript::Explode)
        .method("DestroyDelay", &NetRocketScript::DestroyDelay)
        .remote("_Explode", &NetRocketScript::_Explode);
}

void RocketPTURS::describe(Describe<RocketPTURS>& stub) {
    stub.field("netRocketName", &RocketPTURS::netRocketName).method("SetDamageParam", &RocketPTURS::SetDamageParam);
}

void NetRocketScript::created() {
    // The flight gets the speed and time limit that the missile itself uses, and the radius and
    // wall rule of the blast in Explode().
    flight_.begin(*this,
                  {.radius = explosionRadius, .isStoppedByWalls = false, .fastest = flySpeed, .lasts = longestFlight});
    if (view().isMine()) invoke("Explode", longestFlight);
}

void NetRocketScript::update() {
    if (isDead) return;
    flight_.follow(*this);
    if (rocketView) rocketView->transform().turn({0, 0, 500 * frameTime()});
    if (!view().isMine()) return;
    steer();
    get<RigidBody>()->moveTo(transform().position() + transform().forward() * flySpeed * frameTime());
}

void NetRocketScript::steer() {
    const Ref<ArmedPawn> shooter = ArmedPawn::own();
    if (!shooter || !shooter->cameraComp || shooter->dead) return;
    const Transform& eyes = shooter->cameraComp->transform();
    const auto seen = physics::raycast(eyes.position(), eyes.forward(), sight, leadsMissiles);
    if (!seen || &seen->collider->object().root() == &object()) return;
    const Vector3 wish = normalized(seen->point - transform().position());
    // Frame time sets the share of the turn: 0.02 seconds give 0.1, and frames of 0.2 seconds or
    // more turn all the way.
    const Vector3 heading = lerp(transform().forward(), wish, clamp01(frameTime() * agility));
    // Opposite directions can cancel out in the blend, and a vector near zero gives no usable
    // rotation, so the missile then keeps its heading.
    if (glm::length(heading) > 0.01f) transform().setRotation(lookRotation(heading));
}

void NetRocketScript::collisionEntered(Collider&) {
    if (view().isMine()) Explode();
}

void NetRocketScript::Explode() {
    if (isDead) return;
    // The other clients judge the hits by the place of the burst, so they hear of it first.
    const Vector3 middle = transform().position();
    view().call("_Explode", To::all, middle);
    explode(middle, {.radius = explosionRadius, .fullUntil = 0, .isStoppedByWalls = false}, *dm);
}

void NetRocketScript::_Explode(Vector3 position, const CallInfo&) {
    if (std::exchange(isDead, true)) return;
    // burst() stands first, so the flight hears of the end even when there is no explosion
    // template.
    if (flight_.burst(*this, position) && explosion) copy(explosion, position);
    leaveSmoke(object());
    if (rocketView) rocketView->setActive(false);
    if (view().isMine()) invoke("DestroyDelay", 0.1f);
}

void NetRocketScript::DestroyDelay() { realtime().destroy(object()); }

// A shot without damage creates no missile, but it is destroyed all the same.
void RocketPTURS::start() {
    if (dm->damage != 0) {
        if (Ref<Object> missile = realtime().create(netRocketName, transform().position(), transform().rotation()))
            missile->sendRequired("SetDamageParam", dm);
    }
    destroy(object());
}

}
