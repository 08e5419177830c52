#include "game/player/DesktopControls.h"

#include "engine/input/Input.h"
#include "engine/ui/events.h"
#include "game/player/TessInput.h"

namespace tess {

namespace {

struct Control {
    Name row;    // control with this axis, or
    Key key;     // control with this key
    Key device;
    bool inBattle = false;    // only while the mouse is captured
};

const Control controls[] = {
    {"Fire1", Key::None, Key::Mouse0, true},
    {"", Key::Mouse1, Key::Mouse1, true},
    {"Fire3", Key::None, Key::LeftShift},
    {"", Key::R, Key::R},
    {"", Key::C, Key::C},
    {"", Key::Z, Key::Z},
    {"", Key::Q, Key::Q},
    {"", Key::Digit1, Key::Digit1},
    {"", Key::Digit2, Key::Digit2},
    {"", Key::Digit3, Key::Digit3},
    {"", Key::Digit4, Key::Digit4},
    {"", Key::Digit5, Key::Digit5},
    {"", Key::Digit6, Key::Digit6},
    {"", Key::Digit7, Key::Digit7},
    {"", Key::Digit8, Key::Digit8},
};

}

void DesktopControls::describe(Describe<DesktopControls>&) {}

void DesktopControls::update() {
    for (size_t i = 0; i < std::size(controls); ++i) {
        const Control& control = controls[i];
        const bool counts = !ui::isTyping() && (!control.inBattle || input::mouseCaptured());
        auto press = [&](bool down) {
            control.key == Key::None ? TessInput::Press(control.row, down) : TessInput::Press(control.key, down);
        };
        const bool isPressed = counts && input::pressed(control.device);
        if (isPressed)
            press(true);
        else if (input::released(control.device) || wasTapped_[i])
            press(false);
        wasTapped_[i] = isPressed && !input::held(control.device);
    }
}

}
