#pragma once

#include "engine/input/Key.h"
#include "engine/ui/Delegates.h"
#include "game/ui/HUDTouchBase.h"

namespace tess {

// A button on the screen that acts like a key: it presses the row of TessInput with this key or name.
class HUDTouch : public HUDTouchBase {
    COMPONENT(HUDTouch, HUDTouchBase)

public:
    Key key = Key::None;
    Name axis;
    Delegates exec;    // called in addition
    void SetZone(const std::string& name) { zone = name; }
    void OnPress(bool down);

protected:
    void disabled() override { OnPress(false); }    // a button that disappears releases its key

private:
    bool held_ = false;
};

// Selects the next weapon by a tap or a swipe.
class HUDModeTouch : public HUDTouchBase {
    COMPONENT(HUDModeTouch, HUDTouchBase)

public:
    void OnClick() { step(1); }
    void OnDragEnd();

private:
    static void step(int by);
};

}
