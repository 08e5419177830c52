#pragma once

#include "engine/base/maths.h"
#include "engine/input/Key.h"

#include <memory>
#include <span>
#include <string>

// The state of the player's devices. The state never changes within a frame. Positions are pixels from the lower left
// corner of the screen.
namespace tess::input {

// Keys and mouse buttons. One that goes down and up again between two frames is pressed and released in the same frame.
bool held(Key key);
bool pressed(Key key);    // went down in this frame
bool released(Key key);

// Named controls: "Jump", "Down", "Use", "Escape", "Tab", "F", "Fire1". "Fire1" is the left mouse button while the mouse
// is captured.
bool held(Name control);
bool pressed(Name control);
bool released(Name control);

// A widget or a key of the game's own holds the control, as if its device did. It counts from this moment on, and as
// pressed or released until the frame ends.
void hold(Name control, bool down);

// "Horizontal" and "Vertical" (-1 to 1), "Mouse X", "Mouse Y" (y up), "Mouse ScrollWheel", and every named control as 0
// or 1.
float axis(Name name);

// The free mouse with its left button, or the first finger.
struct Pointer {
    Vector2 position{0};
    bool held = false;
    bool pressed = false;
    bool released = false;
};
const Pointer& pointer();

struct Touch {
    int finger = 0;    // the lowest number that was free when it came down
    Vector2 position{0};
    Vector2 start{0};
    Vector2 motion{0};    // in this frame
    bool pressed = false;
    bool released = false;    // gone in the next frame
};
std::span<const Touch> touches();

// In this frame, y up. It goes on while the pointer stands still at an edge. The captured mouse counts in points of the window,
// which can be larger than pixels.
Vector2 mouseMotion();
float wheel();           // notches, positive away from the player
Vector2 screenSize();    // pixels

// Everything of this frame in its order, for widgets that edit text or tell two clicks of one frame apart.
struct Event {
    enum class Kind : uint8_t { keyDown, keyUp, text, mouseMoved, wheel, touchDown, touchMoved, touchUp };
    Kind kind = Kind::keyDown;
    Key key = Key::None;
    bool repeated = false;    // by the keyboard, while the key is held
    int finger = 0;
    Vector2 position{0};    // of mouse buttons too
    Vector2 motion{0};
    float amount = 0;      // of the wheel
    std::string text{};    // UTF-8
};
std::span<const Event> events();

// Told as soon as the frame's input is known, before anything else of the frame runs.
struct FrameWatcher {
    virtual ~FrameWatcher() = default;
    virtual void inputChanged() = 0;
};
void watchFrames(FrameWatcher& watcher);
void unwatchFrames(FrameWatcher& watcher);

// The cursor as the program's code wants it.
bool cursorVisible();
void setCursorVisible(bool visible);
bool cursorLocked();
void setCursorLocked(bool locked);
// A switch of its own: the mouse belongs to the battle, its motion turns the view and no widget sees it.
bool mouseCaptured();
void captureMouse(bool captured);

std::string clipboard();
void setClipboard(const std::string& text);

// The keyboard on the screen of phones. Elsewhere the real one takes its place: while it is open, what is typed goes
// there, and no key reaches anything else.
class ScreenKeyboard {
public:
    const std::string& text() const { return text_; }
    bool done() const { return state_ == State::done; }
    bool cancelled() const { return state_ == State::cancelled; }
    bool open() const { return state_ == State::open; }

private:
    friend struct Devices;
    enum class State { open, done, cancelled };
    std::string text_;
    State state_ = State::open;
};
// Takes the place of one that is still open, which is cancelled by that.
std::shared_ptr<const ScreenKeyboard> openKeyboard(const std::string& text);
void closeKeyboard();    // cancels it

}
