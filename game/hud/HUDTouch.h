#pragma once

#include "engine/input/Key.h"
#include "engine/ui/Delegates.h"

namespace tess {

// A widget of the battle that fingers press while others move and look.
class HUDTouchBase : public Component {
    COMPONENT(HUDTouchBase, Component)

public:
    Name zone = "ZONE";    // of the touch controller, which it stands for
};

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
