#pragma once

#include "engine/base/Name.h"
#include "engine/base/maths.h"
#include "engine/input/Key.h"

#include <span>

namespace tess {

// A control of the battle. Buttons on the screen press it. A native control also follows the keyboard.
struct TessKeyInput {
    Name axis;
    Key key = Key::None;
    bool native = false;
    float val = 0;     // 1 while it is pressed
    float time = 0;    // gameTime() of the last change
};

// Keys, buttons and axes of the battle, the same for keyboard, mouse and fingers.
class TessInput {
public:
    static void Press(Name axis, bool down);
    static void Press(Key key, bool down);

    static bool GetKey(Key key);
    static bool GetKeyDown(Key key);    // in this frame
    static bool GetKeyUp(Key key);
    static bool GetButton(Name name);
    static bool GetButtonDown(Name name);
    // Also "Horizontal" and "Vertical" of the stick, "Mouse X" and "Mouse Y" of the finger that looks around.
    static float GetAxis(Name axis);
    static bool isStickOverRim();              // stick pushed forward past the edge of its base, which makes fingers sprint
    static bool ScreenTap(Vector2& tapPos);    // pixels
    static bool ScreenTouch();

    static std::span<const TessKeyInput> keyInput();

    // Sticks and zones of the battle's touch controller.
    static constexpr size_t STICK_WALK = 0, ZONE_FIRE = 0, ZONE_BUTTON = 1, ZONE_FULLSCREEN = 3;

private:
    static TessKeyInput* find(Key key);
    static TessKeyInput* find(Name axis);
};

}
