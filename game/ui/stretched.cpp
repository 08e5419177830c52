#include "game/ui/stretched.h"

#include "engine/ui/UiRoot.h"

namespace tess {

namespace {

void reachOut(Image& image) {
    const Ref<UiRoot> root = UiRoot::current();
    if (!root) return;
    const Vector2 more = glm::max(root->size() - root->manualSize, 1.f);
    image.setBorder({-more.x, -more.y});
}

}

void DownScale::describe(Describe<DownScale>& scale) { scale.field("tx", &DownScale::tx); }
void DownScale::lateUpdate() {
    if (tx) reachOut(*tx);
}

void UITextureBorder::describe(Describe<UITextureBorder>&) {}
void UITextureBorder::lateUpdate() {
    setSize(leastScreen);
    reachOut(*this);
}

}
