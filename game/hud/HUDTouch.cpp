#include "game/hud/HUDTouch.h"

#include "engine/ui/events.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/rules/Battle.h"

namespace tess {

void HUDTouch::describe(Describe<HUDTouch>& touch) {
    touch.field("key", &HUDTouch::key)
        .field("axis", &HUDTouch::axis)
        .field("exec", &HUDTouch::exec)
        .method("SetZone", &HUDTouch::SetZone)
        .method("OnPress", &HUDTouch::OnPress);
}

void HUDTouch::OnPress(bool down) {
    if (std::exchange(held_, down) == down) return;
    if (key != Key::None)
        TessInput::Press(key, down);
    else
        TessInput::Press(axis, down);
    if (down) exec.run(*this);
}

void HUDModeTouch::describe(Describe<HUDModeTouch>& touch) {
    touch.method("OnClick", &HUDModeTouch::OnClick).method("OnDragEnd", &HUDModeTouch::OnDragEnd);
}

void HUDModeTouch::OnDragEnd() {
    const float way = ui::currentTouch().way.x;
    if (way != 0) step(way > 0 ? 1 : -1);
}

void HUDModeTouch::step(int by) {
    if (Tess::BCS && Tess::BCS->ps) Tess::BCS->ps->ChoseFastInventarWheel(by);
}

}
