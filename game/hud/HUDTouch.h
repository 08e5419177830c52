#pragma once

#include "engine/input/Key.h"
#include "engine/ui/Delegates.h"
#include "game/ui/HUDTouchBase.h"

namespace tess {

// A button on the screen: it presses a row of TessInput, by its key or by its name.
class HUDTouch : public HUDTouchBase {
    COMPONENT(HUDTouch, HUDTouchBase)

public:
    Key key = Key::None;
    Name axis;
    Delegates exec;    // besides
    void SetZone(const std::string& name) { zone = name; }
    void OnPress(bool down);

protected:
    void disabled() override { OnPress(false); }    // one that disappears never stays held

private:
    bool held_ = false;
};

// The next weapon, by a tap or a swipe.
class HUDModeTouch : public HUDTouchBase {
    COMPONENT(HUDModeTouch, HUDTouchBase)

public:
    void OnClick();
};

}
