#pragma once

#include "engine/input/Input.h"

#include <bitset>
#include <vector>

namespace tess::input {

// A named control with the keys that work it.
struct Control {
    Name name;
    std::vector<Key> keys;
    bool onlyCaptured = false;    // its mouse button works it while the mouse is captured
    bool held = false;            // by hold()
    bool pressed = false;
    bool released = false;
};

// The state behind all of engine/input.
struct Devices {
    static constexpr size_t keyCount = 512;

    std::vector<Event> queue;     // what devices told since the frame began
    std::vector<Event> events;    // this frame's
    std::bitset<keyCount> held, pressed, released;
    std::vector<Control> controls;
    Pointer pointer;
    bool pointerIsTouch = false;
    Vector2 mouse{0};    // where it was told last
    std::vector<Touch> touches;
    std::vector<std::pair<int64_t, int>> fingers;    // the device's number and ours
    Vector2 mouseMotion{0};
    float wheel = 0;
    Vector2 screenSize{1280, 720};
    bool cursorVisible = true;
    bool cursorLocked = false;
    bool mouseCaptured = false;
    std::shared_ptr<ScreenKeyboard> keyboard;
    bool keyboardShown = false;
    std::string clipboard;
    std::vector<FrameWatcher*> watchers;

    Devices();
    void beginFrame();
    void openKeyboard(const std::string& text);
    void closeKeyboard(bool done);
    void typeWhole(const std::string& text);    // all that stands in the open keyboard's field
    void applyCursor();

private:
    bool take(Event& event);    // false when nobody else may see it
    void takeKey(Key key, bool down);
    bool type(const Event& event);    // true when the open keyboard took it
};

Devices& devices();

}
