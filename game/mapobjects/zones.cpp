#include "game/mapobjects/zones.h"

#include "engine/audio/AudioClip.h"
#include "engine/base/Random.h"
#include "engine/graphics/Camera.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

#include <utility>

namespace tess {

namespace {

bool isOwnAvatar(const Object& who) {
    const Ref<Pawn> pawn = who.get<Pawn>();
    return pawn && pawn->isOwn();
}

}

void Zone::describe(Describe<Zone>& zone) { zone.field("once", &Zone::once); }

void Zone::created() {
    for (const Ref<Collider>& collider : object().getAll<Collider>()) collider->setTrigger(true);
}

bool Zone::isFor(const Object& who) const { return who.tag() == "Player"; }

void Zone::triggerStayed(Collider& other) {
    if (once || !isFor(other.object())) return;
    once = true;
    begin();
}

void SlowMo::describe(Describe<SlowMo>& zone) {
    zone.field("timeScale", &SlowMo::timeScale).field("resetTime", &SlowMo::resetTime).method("Reset", &SlowMo::Reset);
}

bool SlowMo::isFor(const Object& who) const { return isOwnAvatar(who); }

void SlowMo::begin() {
    isSlow_ = true;
    setTimeScale(timeScale);
    invoke("Reset", resetTime);
}

void SlowMo::Reset() {
    if (std::exchange(isSlow_, false)) setTimeScale(1);
}

void SlowMo::destroyed() { Reset(); }

void ObjActivator::describe(Describe<ObjActivator>& zone) { zone.field("objsToActivate", &ObjActivator::objsToActivate); }

void ObjActivator::begin() {
    for (const Ref<Object>& object : objsToActivate) {
        if (object) object->setActive(true);
    }
}

void ComponentActivator::describe(Describe<ComponentActivator>& zone) {
    zone.field("objsToActivate", &ComponentActivator::objsToActivate).field("isEnabled", &ComponentActivator::isEnabled);
}

void ComponentActivator::begin() {
    for (const Ref<Component>& component : objsToActivate) {
        if (component) component->setEnabled(isEnabled);
    }
}

void RigidActivator::describe(Describe<RigidActivator>& zone) {
    zone.field("objsToActivate", &RigidActivator::objsToActivate).field("isKinematic", &RigidActivator::isKinematic);
}

void RigidActivator::created() {
    Zone::created();
    for (const Ref<RigidBody>& body : objsToActivate) {
        if (body) body->setKinematic(isKinematic);
    }
}

void RigidActivator::begin() {
    for (const Ref<RigidBody>& body : objsToActivate) {
        if (!body) continue;
        body->object().setActive(true);
        body->setUsesGravity(true);
        if (isKinematic) body->setKinematic(false);
    }
}

void TriggerShake::describe(Describe<TriggerShake>& zone) {
    zone.field("Amplitude", &TriggerShake::Amplitude)
        .field("Duration", &TriggerShake::Duration)
        .field("Frequency", &TriggerShake::Frequency);
}

bool TriggerShake::isFor(const Object& who) const { return isOwnAvatar(who); }

void TriggerShake::begin() { startRoutine(shake()); }

Routine TriggerShake::shake() {
    const auto moveView = [](Vector3 offset) {
        const Ref<PlayerScript> avatar = Tess::BCS ? Tess::BCS->ps : nullptr;
        if (avatar && avatar->cameraComp) avatar->cameraComp->object().send("SetPosition", offset);
    };
    for (int steps = roundedToInt(Duration * Frequency); steps > 0; --steps) {
        moveView(dice().onSphere() * Amplitude);
        co_await seconds(1 / Frequency);
    }
    moveView(Vector3(0));
}

void SoundTrigger::describe(Describe<SoundTrigger>& zone) {
    zone.field("vol", &SoundTrigger::vol)
        .field("pitch", &SoundTrigger::pitch)
        .field("start", &SoundTrigger::start)
        .field("finish", &SoundTrigger::finish)
        .field("clip", &SoundTrigger::clip)
        .field("animations", &SoundTrigger::animations)
        .field("animationClips", &SoundTrigger::animationClips);
}

void SoundTrigger::triggerEntered(Collider&) {
    if (gameTime() < cooldown) return;
    cooldown = gameTime() + randomFloat(start, finish);
    const int played = std::max(static_cast<int>(clip.size()) - 1, 1);    // the last of several is never played
    if (!clip.empty())
        Tess::PlayClipAtPoint(clip[static_cast<size_t>(randomInt(0, played))], transform().position(), vol, pitch);
    if (animationClips.empty()) return;
    for (const Ref<ClipPlayer>& player : animations) {
        if (player) player->play(anyOf(animationClips));
    }
}

}
