#pragma once

#include "engine/ui/Widget.h"
#include "game/hud/HUDTouch.h"

#include <memory>

namespace tess {

namespace input {
class ScreenKeyboard;
}

// Opens the keyboard of a phone and says to all what was typed there.
class HUDChatInput : public HUDTouchBase {
    COMPONENT(HUDChatInput, HUDTouchBase)

public:
    Ref<Widget> lines;    // where the chat goes, since the thumb that walks is over its usual place
    void OnClick();

protected:
    void start() override;
    void disabled() override;

private:
    Routine watch();
    std::shared_ptr<const input::ScreenKeyboard> keyb;
};

}
