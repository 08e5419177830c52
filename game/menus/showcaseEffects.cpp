#include "game/menus/showcaseEffects.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"

#include <algorithm>

namespace tess {

void LensDir::describe(Describe<LensDir>& lens) {
    lens.field("lf", &LensDir::lf)
        .field("mul", &LensDir::mul)
        .field("superBarrier", &LensDir::superBarrier)
        .field("superMul", &LensDir::superMul)
        .field("directional", &LensDir::Directional);
}

void LensDir::start() {
    if (!lf) lf = get<LensFlare>();
}

float LensDir::brightnessAt(float angle, float distance) const {
    constexpr float least = 0.1f;
    const float away = std::max(distance, 1.f);
    const float part = angle / 180 / (Directional ? 1 : away);
    if (part <= least) return 0;
    const float extra = part > superBarrier ? superMul * (part - superBarrier) : 0;
    return (part * mul + extra) / (Directional ? away : 1);
}

void LensDir::update() {
    const Ref<Camera> camera = Camera::main();
    if (!lf || !camera) return;
    const Vector3 way = transform().position() - camera->transform().position();
    const float distance = glm::length(way);
    const Vector3 seen = Directional && distance > 0 ? way / distance : camera->transform().forward();
    lf->brightness =
        brightnessAt(glm::degrees(std::acos(std::clamp(glm::dot(seen, transform().forward()), -1.f, 1.f))), distance);
}

void LevelUpEffectScript::describe(Describe<LevelUpEffectScript>& effect) {
    effect.field("fireWorks", &LevelUpEffectScript::fireWorks)
        .field("radius", &LevelUpEffectScript::radius)
        .field("time", &LevelUpEffectScript::time)
        .field("numFireWorks", &LevelUpEffectScript::numFireWorks);
}

void LevelUpEffectScript::update() {
    if (gameTime() <= nextFireWorkTime) return;
    nextFireWorkTime = gameTime() + randomFloat(0.7f, 1.3f) * time / static_cast<float>(numFireWorks);
    copy(fireWorks, transform().position() + dice().inSphere() * radius);    // bursts where it is created
}

}
