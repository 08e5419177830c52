#include "game/weapons/BulletHoleDecal.h"

#include "engine/base/Random.h"
#include "engine/graphics/Decal.h"
#include "engine/graphics/Material.h"

#include <deque>

namespace tess {

namespace {

std::deque<Ref<BulletHoleDecal>> shown;    // oldest first

}

void BulletHoleDecal::describe(Describe<BulletHoleDecal>& hole) {
    hole.field("lifetime", &BulletHoleDecal::lifetime)
        .field("fadeoutpercent", &BulletHoleDecal::fadeoutpercent)
        .field("randomRotation", &BulletHoleDecal::randomRotation)
        .field("spriteRenderer", &BulletHoleDecal::spriteRenderer);
}

void BulletHoleDecal::enabled() {
    if (!spriteRenderer) spriteRenderer = object().getBelow<Decal>(true);
    spriteRenderer->frame = randomInt(0, spriteRenderer->columns * spriteRenderer->rows);
    if (randomRotation) spriteRenderer->transform().turn({0, 0, randomFloat(0, 360)});
    stopRoutines();
    startRoutine(holeUpdate());
    shown.push_back(*this);
    if (shown.size() <= most) return;
    Ref<BulletHoleDecal> oldest = shown.front();
    shown.pop_front();
    if (oldest) CachedObject::Destroy(oldest->owner());
}

void BulletHoleDecal::disabled() { std::erase(shown, Ref<BulletHoleDecal>(*this)); }

Routine BulletHoleDecal::holeUpdate() {
    const float fadeout = lifetime / 100 * fadeoutpercent;
    float alpha = 1;
    for (float life = lifetime; life > 0; life -= frameTime()) {
        alpha = lerp(alpha, 0, clamp01(fadeout));
        spriteRenderer->material()->tint.a = alpha;
        co_await nextFrame();
    }
    CachedObject::Destroy(owner());
}

}
