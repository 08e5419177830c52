#include "game/menus/ControlsMenu.h"

#include "engine/ui/Widget.h"
#include "engine/ui/Zoom.h"
#include "engine/ui/screen.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/player/ControlsConfig.h"

#include <utility>

namespace tess {

void ControlsMenu::describe(Describe<ControlsMenu>& menu) { menu.field("dragControls", &ControlsMenu::dragControls); }

void ControlsMenu::enabled() {
    isPlaced_ = false;
    startRoutine(place());
}

// On the first opening, the widgets get their places for phones only after this component is enabled. So this waits a frame.
Routine ControlsMenu::place() {
    co_await nextFrame();
    const bool isLeftHanded = Tess::OH && Tess::OH->lefthanded;
    if (std::exchange(isMirrored_, isLeftHanded) != isLeftHanded) {
        for (const Ref<Object>& control : dragControls) control->get<Widget>()->mirror();
    }
    co_await ControlsConfig::ReadWhenShown(dragControls, isMirrored_);
    isPlaced_ = true;
}

void ControlsMenu::disabled() {
    if (isPlaced_) ControlsConfig::Write(dragControls, isMirrored_);
}

void DragControl::describe(Describe<DragControl>& control) { control.method("OnDrag", &DragControl::drag); }

void DragControl::drag(Vector3 pixels) {
    const Widget& widget = *get<Widget>();
    const Rect room = widget.above()->rect(), own = widget.rect();
    Transform& pose = object().transform();
    const Vector2 place = Vector2(pose.localPosition()) + Vector2(pixels) / (pixelsPerUnit() * Zoom::at(object()));
    const float header = room.height - object().getInParents<ControlsMenu>()->get<Widget>()->height();    // covers the top
    const Vector2 least(room.x - own.x, room.y - own.y);
    const Vector2 most = least + Vector2(room.width - own.width, room.height - own.height - header);
    pose.setLocalPosition({glm::clamp(place, least, most), pose.localPosition().z});
}

}
