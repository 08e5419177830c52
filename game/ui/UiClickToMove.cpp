#include "game/ui/UiClickToMove.h"

#include "engine/ui/CenterOnChild.h"
#include "engine/ui/SpringPanel.h"

namespace tess {

void UiClickToMove::describe(Describe<UiClickToMove>& move) {
    move.field("tr", &UiClickToMove::tr)
        .field("sv", &UiClickToMove::sv)
        .field("panel", &UiClickToMove::panel)
        .method("OnClick", &UiClickToMove::click);
}

void UiClickToMove::click() {
    if (!tr) return;
    if (Ref<CenterOnChild> center = tr->getInParents<CenterOnChild>()) {
        if (center->isEnabled()) center->centerOn(*tr);
        return;
    }
    if (!panel || !panel->clips()) return;
    const Vector3 now = panel->transform().localPosition();
    Vector3 target = -panel->transform().pointToLocal(tr->transform().position());
    if (sv && !sv->movesX) target.x = now.x;
    if (sv && !sv->movesY) target.y = now.y;
    SpringPanel::begin(panel->object(), target, 6);
}

}
