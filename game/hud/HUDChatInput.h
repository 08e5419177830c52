#pragma once

#include "engine/ui/Widget.h"
#include "game/hud/HUDTouch.h"

#include <memory>

namespace tess {

namespace input {
class ScreenKeyboard;
}

// Opens the keyboard of a phone, and sends the typed text to the chat.
class HUDChatInput : public HUDTouchBase {
    COMPONENT(HUDChatInput, HUDTouchBase)

public:
    Ref<Widget> lines;    // place of the chat lines on phones, since a thumb covers their usual place
    void OnClick();

protected:
    void start() override;
    void disabled() override;

private:
    Routine watch();
    std::shared_ptr<const input::ScreenKeyboard> keyb;
};

}
