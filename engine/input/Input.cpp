#include "engine/input/Input.h"

#include "engine/input/Devices.h"

#include <SDL.h>

namespace tess::input {

namespace {

// Steps of the axes, for which the turn of a vehicle's gun and the like are made.
constexpr float axisPerPixel = 0.05f;
constexpr float axisPerNotch = 0.1f;

bool any(const std::bitset<Devices::keyCount>& keys, const Control& control) {
    if (control.onlyCaptured && !devices().mouseCaptured) return false;
    return std::any_of(control.keys.begin(), control.keys.end(), [&](Key key) { return keys[static_cast<size_t>(key)]; });
}

Control* find(Name name) {
    for (Control& control : devices().controls) {
        if (control.name == name) return &control;
    }
    return nullptr;
}

bool in(const std::bitset<Devices::keyCount>& keys, Key key) {
    return static_cast<size_t>(key) < keys.size() && keys[static_cast<size_t>(key)];
}

}

bool held(Key key) { return in(devices().held, key); }
bool pressed(Key key) { return in(devices().pressed, key); }
bool released(Key key) { return in(devices().released, key); }

bool held(Name name) {
    const Control* control = find(name);
    return control && (control->held || any(devices().held, *control));
}

bool pressed(Name name) {
    const Control* control = find(name);
    return control && (control->pressed || any(devices().pressed, *control));
}

bool released(Name name) {
    const Control* control = find(name);
    return control && !held(name) && (control->released || any(devices().released, *control));
}

void hold(Name name, bool down) {
    Control* control = find(name);
    if (!control) control = &devices().controls.emplace_back(Control{name, {}});
    if (control->held == down) return;
    control->held = down;
    (down ? control->pressed : control->released) = true;
}

float axis(Name name) {
    static const Name horizontal = "Horizontal", vertical = "Vertical", mouseX = "Mouse X", mouseY = "Mouse Y",
                      scroll = "Mouse ScrollWheel";
    auto between = [](Key low, Key otherLow, Key high, Key otherHigh) {
        return float(held(high) || held(otherHigh)) - float(held(low) || held(otherLow));
    };
    if (name == horizontal) return between(Key::A, Key::Left, Key::D, Key::Right);
    if (name == vertical) return between(Key::S, Key::Down, Key::W, Key::Up);
    if (name == mouseX) return mouseMotion().x * axisPerPixel;
    if (name == mouseY) return mouseMotion().y * axisPerPixel;
    if (name == scroll) return wheel() * axisPerNotch;
    return held(name) ? 1 : 0;
}

const Pointer& pointer() { return devices().pointer; }
std::span<const Touch> touches() { return devices().touches; }
Vector2 mouseMotion() { return devices().mouseMotion; }
float wheel() { return devices().wheel; }
Vector2 screenSize() { return devices().screenSize; }
std::span<const Event> events() { return devices().events; }

void watchFrames(FrameWatcher& watcher) { devices().watchers.push_back(&watcher); }
void unwatchFrames(FrameWatcher& watcher) { std::erase(devices().watchers, &watcher); }

bool cursorVisible() { return devices().cursorVisible; }
bool cursorLocked() { return devices().cursorLocked; }
bool mouseCaptured() { return devices().mouseCaptured; }

void setCursorVisible(bool visible) {
    devices().cursorVisible = visible;
    devices().applyCursor();
}

void setCursorLocked(bool locked) {
    devices().cursorLocked = locked;
    devices().applyCursor();
}

void captureMouse(bool captured) {
    if (devices().mouseCaptured == captured) return;
    devices().mouseCaptured = captured;
    devices().applyCursor();
}

std::string clipboard() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return devices().clipboard;
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void setClipboard(const std::string& text) {
    devices().clipboard = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

std::shared_ptr<const ScreenKeyboard> openKeyboard(const std::string& text) {
    devices().openKeyboard(text);
    return devices().keyboard;
}

void closeKeyboard() { devices().closeKeyboard(false); }

}
