#include "engine/input/Devices.h"

#include "engine/input/screenKeyboard.h"

#include <SDL.h>

#include <utility>

namespace tess::input {

namespace {

bool isMouse(Key key) { return key >= Key::Mouse0 && key <= Key::Mouse2; }

void removeLastCharacter(std::string& utf8) {
    while (!utf8.empty()) {
        bool first = (static_cast<unsigned char>(utf8.back()) & 0xC0) != 0x80;
        utf8.pop_back();
        if (first) break;
    }
}

}

Devices& devices() {
    static Devices devices;
    return devices;
}

Devices::Devices()
    : controls{{"Jump", {Key::Space}},        {"Down", {Key::LeftControl}}, {"Use", {Key::E}},
               {"Escape", {Key::Escape}},     {"Tab", {Key::Tab}},          {"F", {Key::F}},
               {"Fire1", {Key::Mouse0}, true}} {}

void Devices::beginFrame() {
    events.clear();
    pressed.reset();
    released.reset();
    for (Control& control : controls) control.pressed = control.released = false;
    pointer.pressed = pointer.released = false;
    std::erase_if(touches, [](const Touch& touch) { return touch.released; });
    for (Touch& touch : touches) {
        touch.motion = {0, 0};
        touch.pressed = false;
    }
    mouseMotion = {0, 0};
    wheel = 0;

    // The system may take its keyboard away without a word.
    if (keyboard && hasScreenKeyboard()) {
        bool shown = isScreenKeyboardShown();
        if (keyboardShown && !shown) closeKeyboard(false);
        keyboardShown = shown;
    }

    for (Event& event : std::exchange(queue, {})) {
        if (take(event)) events.push_back(std::move(event));
    }
    for (FrameWatcher* watcher : std::vector(watchers)) watcher->inputChanged();
}

bool Devices::take(Event& event) {
    auto touch =
        std::find_if(touches.begin(), touches.end(), [&](const Touch& touch) { return touch.finger == event.finger; });
    switch (event.kind) {
    case Event::Kind::keyDown:
    case Event::Kind::keyUp: {
        bool down = event.kind == Event::Kind::keyDown;
        if (type(event)) return false;
        if (!event.repeated) takeKey(event.key, down);
        if (!isMouse(event.key)) return true;
        if (event.key == Key::Mouse0 && (!mouseCaptured || !down) && pointer.held != down) {
            pointer.held = down;
            (down ? pointer.pressed : pointer.released) = true;
            pointer.position = event.position;
            pointerIsTouch = false;
        }
        return !mouseCaptured;
    }
    case Event::Kind::text: return !type(event);
    case Event::Kind::mouseMoved:
        mouseMotion += event.motion;
        if (mouseCaptured) return false;
        pointer.position = event.position;
        return true;
    case Event::Kind::wheel: wheel += event.amount; return true;
    case Event::Kind::touchDown:
        touches.push_back({event.finger, event.position, event.position, {0, 0}, true, false});
        if (event.finger == 0 && !pointer.held) {
            pointer = {event.position, true, true, pointer.released};
            pointerIsTouch = true;
        }
        return true;
    case Event::Kind::touchMoved:
    case Event::Kind::touchUp:
        if (touch == touches.end()) return false;
        if (event.kind == Event::Kind::touchUp) event.position = touch->position;
        touch->motion += event.position - touch->position;
        touch->position = event.position;
        touch->released = event.kind == Event::Kind::touchUp;
        if (event.finger == 0 && pointerIsTouch) {
            pointer.position = event.position;
            if (touch->released && pointer.held) {
                pointer.held = false;
                pointer.released = true;
            }
        }
        return true;
    }
    return true;
}

void Devices::takeKey(Key key, bool down) {
    auto index = static_cast<size_t>(key);
    if (index == 0 || index >= keyCount || held[index] == down) return;
    held[index] = down;
    (down ? pressed : released)[index] = true;
}

bool Devices::type(const Event& event) {
    if (!keyboard || isMouse(event.key)) return false;
    if (event.kind == Event::Kind::text) keyboard->text_ += event.text;
    if (event.kind == Event::Kind::keyUp) return false;
    if (event.key == Key::Backspace) removeLastCharacter(keyboard->text_);
    if (event.key == Key::Return || event.key == Key::Escape) closeKeyboard(event.key == Key::Return);
    return true;
}

void Devices::openKeyboard(const std::string& text) {
    if (keyboard) keyboard->state_ = ScreenKeyboard::State::cancelled;
    keyboard = std::make_shared<ScreenKeyboard>();
    keyboard->text_ = text;
    keyboardShown = false;
    if (hasScreenKeyboard()) showScreenKeyboard(text);
}

void Devices::typeWhole(const std::string& text) {
    if (keyboard) keyboard->text_ = text;
}

void Devices::closeKeyboard(bool done) {
    if (!keyboard) return;
    keyboard->state_ = done ? ScreenKeyboard::State::done : ScreenKeyboard::State::cancelled;
    keyboard.reset();
    if (hasScreenKeyboard()) hideScreenKeyboard();
}

void Devices::applyCursor() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    const bool isHeld = cursorLocked || mouseCaptured, wasHeld = SDL_GetRelativeMouseMode();
    SDL_SetRelativeMouseMode(isHeld ? SDL_TRUE : SDL_FALSE);
    // The click that brings the window to the front also presses a button there, but fires no shot.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, isHeld ? "0" : "1");
    // The hidden cursor has moved on with the mouse, mostly to an edge of the window.
    if (SDL_Window* window = SDL_GetKeyboardFocus(); window && wasHeld && !isHeld) {
        int width = 0, height = 0;
        SDL_GetWindowSize(window, &width, &height);
        SDL_WarpMouseInWindow(window, width / 2, height / 2);
    }
    SDL_ShowCursor(cursorVisible && !mouseCaptured ? SDL_ENABLE : SDL_DISABLE);
}

}
