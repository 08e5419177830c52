#include "game/player/TouchControls.h"

#include "engine/app/device.h"
#include "engine/input/TouchController.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Zoom.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/player/TessInput.h"
#include "game/rules/Battle.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void TouchControls::describe(Describe<TouchControls>& touch) {
    touch.field("controls", &TouchControls::controls)
        .field("lstick", &TouchControls::lstick)
        .field("knob", &TouchControls::knob);
}

void TouchControls::start() {
    controls->setActive(isPhone());
    if (!Tess::BCS || !Tess::BCS->tc) return;
    Tess::BCS->tc->setHitTest(Tes2UI::HitTest);
}

void TouchControls::update() {
    if (!input::touches().empty())
        controls->setActive(true);
    else if (!isPhone() && input::mouseCaptured() && input::mouseMotion() != Vector2(0))
        controls->setActive(false);
    const bool isInMenu = (Tess::OH && Tess::OH->isMenu()) || ModalPanel::currentDialog();
    const bool isCovered = isInMenu || isRoundOver_ || TessInput::GetKey(Key::Tab);    // shows the players' table
    get<Panel>()->setAlpha(isCovered ? 0 : 1);
    Ref<TouchStick> stick = Tess::BCS && Tess::BCS->tc ? Tess::BCS->tc->stick(TessInput::STICK_WALK) : nullptr;
    if (!controls->isActive() || !stick) return;
    const Rect base = stick->base();
    const Vector2 middle(base.x + base.width / 2, base.y + base.height / 2);
    Color color = stick->baseColor();
    color.a *= stick->baseAlpha() * Tess::BCS->tc->alpha;
    lstick->setColor({color.r, color.g, color.b, color.a * 0.35f});
    knob->setColor(color);
    place(lstick, middle, base.width);
    // While its player sprints, the knob sits on the rim.
    const float reach = base.width * (TessInput::isStickOverRim() ? 0.5f : 0.36f);
    place(knob, middle + Vector2(stick->vector().x, -stick->vector().y) * reach, base.width * 0.36f);
}

void TouchControls::place(const Ref<Widget>& widget, Vector2 middle, float size) {
    const float zoom = Zoom::at(widget->object());
    widget->setSize(Tes2UI::FromScreenSize(Vector2(size)) / zoom);
    widget->transform().setLocalPosition({Tes2UI::FromScreenPoint(middle) / zoom, 0});
}

}
