/*
 * Animates beams and glowing shapes by changing their line points and materials in each frame.
 * Each script looks up its renderer in created and works on it in update. The lightning keeps a
 * place for both ends, and its setters, created and update all go through stretch, which refreshes
 * these places before it draws. The sphere and the sword derive their look from the game time.
 */
#include "game/weapons/beams.h"

#include "engine/base/Random.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Object.h"

#include <cmath>

namespace tess {

// The numbers have to match the order of the enumerators.
EnumNames enumNames(LightningScript::PositionType) { return {{"TargetVector", 0}, {"TargetTransform", 1}}; }

void LightningScript::describe(Describe<LightningScript>& lightning) {
    lightning.field("startPosType", &LightningScript::startPosType)
        .field("endPosType", &LightningScript::endPosType)
        .field("startPosTransform", &LightningScript::startPosTransform)
        .field("endPosTransform", &LightningScript::endPosTransform)
        .field("startPosVector", &LightningScript::startPosVector)
        .field("endPosVector", &LightningScript::endPosVector)
        .field("lightningTex", &LightningScript::lightningTex)
        .field("deltaTime", &LightningScript::deltaTime);
}
void FlameThrowerScript::describe(Describe<FlameThrowerScript>&) {}

// Looks up the line first, because stretch draws only if there is one.
void LightningScript::created() {
    line = get<LineRenderer>();
    stretch();
}

// If the target is already gone, stretch turns this end back into a fixed one, at the place it had
// before.
void LightningScript::SetSource(const Ref<Object>& target) {
    startPosType = PositionType::TargetTransform;
    startPosTransform = target;
    stretch();
}
void LightningScript::SetSource(Vector3 place) {
    startPosType = PositionType::TargetVector;
    startPosVector = place;
    stretch();
}
void LightningScript::SetDestination(const Ref<Object>& target) {
    endPosType = PositionType::TargetTransform;
    endPosTransform = target;
    stretch();
}
void LightningScript::SetDestination(Vector3 place) {
    endPosType = PositionType::TargetVector;
    endPosVector = place;
    stretch();
}

// Copies the target's place while the target exists, so the last one is still there when it
// disappears. The end then becomes a fixed place for good, until a setter gives it a new target.
void LightningScript::follow(PositionType& type, const Ref<Object>& target, Vector3& place) {
    if (type == PositionType::TargetVector) return;
    if (target)
        place = target->transform().position();
    else
        type = PositionType::TargetVector;
}

void LightningScript::stretch() {
    follow(startPosType, startPosTransform, startPosVector);
    follow(endPosType, endPosTransform, endPosVector);
    // The ends are followed even without a line; only the drawing is left out.
    if (!line) return;
    line->setPoint(0, startPosVector);
    line->setPoint(1, endPosVector);
    // Repeats the texture once for each metre, so it isn't stretched on long beams: 7 metres show
    // it 7 times.
    line->material()->scale = {glm::distance(startPosVector, endPosVector), 1};
}

void LightningScript::update() {
    // The time restarts from now and not from the due moment, so a slow frame causes one change
    // and no series of them.
    if (!lightningTex.empty() && gameTime() - lastChange > deltaTime) {
        lastChange = gameTime();
        line->material()->texture = anyOf(lightningTex);
    }
    // Runs in each frame, since the targets may move.
    stretch();
}

void LightningSphereScript::describe(Describe<LightningSphereScript>& sphere) {
    sphere.field("rotationSpeed", &LightningSphereScript::rotationSpeed)
        .field("scaleSpeed", &LightningSphereScript::scaleSpeed)
        .field("lifeTime", &LightningSphereScript::lifeTime);
}

void LightningSphereScript::created() {
    renderer_ = get<Renderer>();
    startTime = gameTime();
}

void LightningSphereScript::update() {
    transform().turn({0, rotationSpeed * frameTime(), 0});
    // Growth compounds: at a speed of 5 a frame of 0.02 seconds multiplies the size by 1.1.
    transform().setLocalScale(transform().localScale() * (1 + scaleSpeed * frameTime()));
    // Opacity falls evenly from 1 to 0; with a lifetime of 2 seconds it is 0.5 after one. The
    // clamp keeps it at 0 afterwards, and the object itself isn't removed here.
    if (renderer_) renderer_->material()->color.a = 1 - clamp01((gameTime() - startTime) / lifeTime);
}

void LightSwordScript::describe(Describe<LightSwordScript>&) {}

void LightSwordScript::created() {
    blade_ = get<LineRenderer>();
    // Keeps the original tint, since update overwrites the material's.
    if (blade_) col = blade_->material()->tint;
}

void LightSwordScript::update() {
    if (!blade_) return;
    Color tint = col;
    // The sine moves the opacity between 0.5 and 1. At 40 radians a second that is a little over
    // six flickers a second. Only the opacity differs from the kept tint.
    tint.a = std::sin(gameTime() * 40) * 0.25f + 0.75f;
    blade_->material()->tint = tint;
}

}
