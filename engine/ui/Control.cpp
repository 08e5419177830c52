#include "engine/ui/Control.h"

#include "engine/ui/Sprite.h"

namespace tess {

void Control::describe(Describe<Control>& control) {
    control.method("OnHover", &Control::hover).method("OnPress", &Control::press);
}

State Control::state() const {
    if (!isEnabled()) return State::disabled;
    if (isPressed_) return State::pressed;
    if (isChosen()) return State::selected;
    return isHovered_ ? State::hovered : State::normal;
}

void Control::hover(bool over) {
    isHovered_ = over;
    showState();
}

void Control::press(bool down) {
    isPressed_ = down;
    showState();
}

void Control::outline(bool on) {
    isOutlined_ = on;
    showState();
}

void Control::disabled() {
    isHovered_ = isPressed_ = false;
    showState();
}

void Control::showState() {
    if (Ref<Sprite> sprite = get<Sprite>()) sprite->repaint();
}

}
