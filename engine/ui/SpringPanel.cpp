/*
 * Pulls an object to its target a share of the remaining way each frame, then switches itself off.
 * A panel on the object has its clip offset moved the other way.
 */
#include "engine/ui/SpringPanel.h"

#include "engine/scene/World.h"
#include "engine/ui/Panel.h"

namespace tess {

void SpringPanel::describe(Describe<SpringPanel>& spring) {
    spring.field("target", &SpringPanel::target).field("strength", &SpringPanel::strength);
}

void SpringPanel::begin(Object& panel, Vector3 target, float strength) {
    Ref<SpringPanel> spring = panel.get<SpringPanel>();
    if (!spring) spring = panel.add<SpringPanel>();
    spring->target = target;
    spring->strength = strength;
    spring->setEnabled(true);
}

void SpringPanel::stop(Object& panel) {
    if (Ref<SpringPanel> spring = panel.get<SpringPanel>()) spring->setEnabled(false);
}

void SpringPanel::lateUpdate() {
    const Vector3 before = transform().localPosition();
    // The share depends on time, not on frames: at strength 8, about 63 percent of the way is done
    // after an eighth of a second.
    Vector3 now = lerp(before, target, 1 - std::exp(-strength * frameTime()));
    // The curve alone only comes closer, so the last bit is a jump.
    if (glm::length(target - now) < 0.1f) {
        now = target;
        setEnabled(false);
    }
    transform().setLocalPosition(now);
    if (Ref<Panel> panel = get<Panel>()) panel->setClipOffset(panel->clipOffset() - Vector2(now - before));
}

}
