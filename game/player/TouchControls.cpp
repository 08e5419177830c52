#include "game/player/TouchControls.h"

#include "engine/input/TouchController.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/events.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/player/HUDTouch.h"
#include "game/player/TessInput.h"

namespace tess {

void TouchControls::describe(Describe<TouchControls>& touch) {
    touch.field("controls", &TouchControls::controls)
        .field("lstick", &TouchControls::lstick)
        .field("knob", &TouchControls::knob);
}

void TouchControls::start() {
    controls->setActive(TessApp::detectPlatform() == PlatformType::Mobile);
    if (!Tess::BCS || !Tess::BCS->tc) return;
    Tess::BCS->tc->setHitTest([](Name zone, Vector2 fromTop) {
        Ref<Object> under = ui::objectAt({fromTop.x, input::screenSize().y - fromTop.y});
        Ref<HUDTouchBase> touch = under ? under->getInParents<HUDTouchBase>() : nullptr;
        return touch && touch->zone == zone;
    });
}

void TouchControls::update() {
    if (!input::touches().empty()) controls->setActive(true);
    Ref<TouchStick> stick = Tess::BCS && Tess::BCS->tc ? Tess::BCS->tc->stick(TessInput::STICK_WALK) : nullptr;
    if (!controls->isActive() || !stick) return;
    const Rect base = stick->base();
    const Vector2 middle(base.x + base.width / 2, base.y + base.height / 2);
    Color color = stick->baseColor();
    color.a *= stick->baseAlpha() * Tess::BCS->tc->alpha;
    lstick->setColor({color.r, color.g, color.b, color.a * 0.35f});
    knob->setColor(color);
    place(lstick, middle, base.width);
    place(knob, middle + Vector2(stick->vector().x, -stick->vector().y) * base.width * 0.36f, base.width * 0.36f);
}

// Pixels from the upper left corner, where the stick counts.
void TouchControls::place(const Ref<Widget>& widget, Vector2 middle, float size) {
    const Vector2 pixels = input::screenSize(), units = UiRoot::current()->size();
    const float scale = units.x / pixels.x;
    widget->setSize(Vector2(size * scale));
    widget->transform().setLocalPosition({(middle.x - pixels.x / 2) * scale, (pixels.y / 2 - middle.y) * scale, 0});
}

}
