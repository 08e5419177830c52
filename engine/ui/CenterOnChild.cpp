/*
 * Springs a scrolled object to where one of its children lies in the middle of the panel's region.
 * At creation it hooks centerOnNearest to the end of a drag, which needs a ScrollView beside it;
 * centerOnNearest picks the child and leaves the movement to centerOn.
 */
#include "engine/ui/CenterOnChild.h"

#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/SpringPanel.h"
#include "engine/ui/bounds.h"

namespace tess {

void CenterOnChild::describe(Describe<CenterOnChild>& center) {
    center.field("strength", &CenterOnChild::strength).method("centerOnNearest", &CenterOnChild::centerOnNearest);
}

void CenterOnChild::created() { get<ScrollView>()->onDragFinished.addOnce(Delegate(*this, "centerOnNearest")); }

Vector2 CenterOnChild::middle() const {
    Rect region = get<Panel>()->finalRegion();
    return {region.x + region.width / 2, region.y + region.height / 2};
}

void CenterOnChild::centerOn(Object& node) {
    if (isStandIn(*this)) return;
    Ref<ScrollView> view = get<ScrollView>();
    // With the middle at x 100 and the node at 340, the object moves by -240. An axis that the
    // view doesn't scroll gets 0.
    Vector2 way = middle() - Vector2(bounds(node, object()).center);
    SpringPanel::begin(
        object(), transform().localPosition() + Vector3(view->movesX ? way.x : 0, view->movesY ? way.y : 0, 0), strength);
}

void CenterOnChild::centerOnNearest() {
    if (!isEnabled()) return;
    Object* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (Object* child : object().children()) {
        if (!child->isActive()) continue;
        float distance = glm::length(Vector2(bounds(*child, object()).center) - middle());
        // Of two children equally near, the earlier one wins. Without an active child nothing
        // moves.
        if (distance < least) least = distance, nearest = child;
    }
    if (nearest) centerOn(*nearest);
}

}
