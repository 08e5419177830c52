#include "engine/input/feed.h"

#include "engine/input/Devices.h"

#include <SDL.h>

namespace tess::input::feed {

namespace {

void add(Event event) { devices().queue.push_back(std::move(event)); }

// Keys count by their place on the board, so W A S D work under every layout.
Key keyOf(SDL_Scancode code) {
    auto shifted = [&](SDL_Scancode first, Key to) { return static_cast<Key>(static_cast<int>(to) + code - first); };
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return shifted(SDL_SCANCODE_A, Key::A);
    if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) return shifted(SDL_SCANCODE_1, Key::Digit1);
    if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12) return shifted(SDL_SCANCODE_F1, Key::F1);
    static const std::pair<SDL_Scancode, Key> others[] = {{SDL_SCANCODE_0, Key::Digit0},
                                                          {SDL_SCANCODE_BACKSPACE, Key::Backspace},
                                                          {SDL_SCANCODE_TAB, Key::Tab},
                                                          {SDL_SCANCODE_RETURN, Key::Return},
                                                          {SDL_SCANCODE_KP_ENTER, Key::Return},
                                                          {SDL_SCANCODE_ESCAPE, Key::Escape},
                                                          {SDL_SCANCODE_AC_BACK, Key::Escape},
                                                          {SDL_SCANCODE_SPACE, Key::Space},
                                                          {SDL_SCANCODE_APOSTROPHE, Key::Quote},
                                                          {SDL_SCANCODE_COMMA, Key::Comma},
                                                          {SDL_SCANCODE_MINUS, Key::Minus},
                                                          {SDL_SCANCODE_PERIOD, Key::Period},
                                                          {SDL_SCANCODE_SLASH, Key::Slash},
                                                          {SDL_SCANCODE_SEMICOLON, Key::Semicolon},
                                                          {SDL_SCANCODE_EQUALS, Key::Equals},
                                                          {SDL_SCANCODE_LEFTBRACKET, Key::LeftBracket},
                                                          {SDL_SCANCODE_BACKSLASH, Key::Backslash},
                                                          {SDL_SCANCODE_RIGHTBRACKET, Key::RightBracket},
                                                          {SDL_SCANCODE_GRAVE, Key::BackQuote},
                                                          {SDL_SCANCODE_DELETE, Key::Delete},
                                                          {SDL_SCANCODE_UP, Key::Up},
                                                          {SDL_SCANCODE_DOWN, Key::Down},
                                                          {SDL_SCANCODE_RIGHT, Key::Right},
                                                          {SDL_SCANCODE_LEFT, Key::Left},
                                                          {SDL_SCANCODE_INSERT, Key::Insert},
                                                          {SDL_SCANCODE_HOME, Key::Home},
                                                          {SDL_SCANCODE_END, Key::End},
                                                          {SDL_SCANCODE_PAGEUP, Key::PageUp},
                                                          {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
                                                          {SDL_SCANCODE_RSHIFT, Key::RightShift},
                                                          {SDL_SCANCODE_LSHIFT, Key::LeftShift},
                                                          {SDL_SCANCODE_RCTRL, Key::RightControl},
                                                          {SDL_SCANCODE_LCTRL, Key::LeftControl},
                                                          {SDL_SCANCODE_RALT, Key::RightAlt},
                                                          {SDL_SCANCODE_LALT, Key::LeftAlt}};
    for (auto [scancode, key] : others) {
        if (scancode == code) return key;
    }
    return Key::None;
}

}

void key(Key key, bool down, bool repeated) {
    if (key == Key::None) return;
    add({.kind = down ? Event::Kind::keyDown : Event::Kind::keyUp,
         .key = key,
         .repeated = repeated,
         .position = devices().mouse});
}

void text(const std::string& utf8) { add({.kind = Event::Kind::text, .text = utf8}); }

void mouseMoved(Vector2 position, Vector2 motion) {
    devices().mouse = position;
    add({.kind = Event::Kind::mouseMoved, .position = position, .motion = motion});
}

void wheel(float notches) { add({.kind = Event::Kind::wheel, .amount = notches}); }

void touchDown(int64_t finger, Vector2 position) {
    auto& fingers = devices().fingers;
    touchUp(finger);
    int number = 0;
    while (std::any_of(fingers.begin(), fingers.end(), [&](auto& known) { return known.second == number; })) ++number;
    fingers.emplace_back(finger, number);
    add({.kind = Event::Kind::touchDown, .finger = number, .position = position});
}

void touchMoved(int64_t finger, Vector2 position) {
    for (auto [device, number] : devices().fingers) {
        if (device == finger) add({.kind = Event::Kind::touchMoved, .finger = number, .position = position});
    }
}

void touchUp(int64_t finger) {
    auto& fingers = devices().fingers;
    auto found = std::find_if(fingers.begin(), fingers.end(), [&](auto& known) { return known.first == finger; });
    if (found == fingers.end()) return;
    int number = found->second;
    fingers.erase(found);
    add({.kind = Event::Kind::touchUp, .finger = number});
}

void focusLost() {
    auto held = devices().held;
    for (const Event& event : devices().queue) {
        if (event.kind == Event::Kind::keyDown) held[static_cast<size_t>(event.key)] = true;
    }
    for (size_t key = 0; key < held.size(); ++key) {
        if (held[key]) feed::key(static_cast<Key>(key), false);
    }
    while (!devices().fingers.empty()) touchUp(devices().fingers.front().first);
}

bool sdl(const SDL_Event& event) {
    Vector2 size = devices().screenSize;
    // Mouse events count in the window's points, which are not always pixels.
    auto pixels = [&](Uint32 window, int x, int y) {
        int width = 0, height = 0;
        if (SDL_Window* found = SDL_GetWindowFromID(window)) SDL_GetWindowSize(found, &width, &height);
        if (width <= 0 || height <= 0) return Vector2(x, y);
        return Vector2(x, y) * size / Vector2(width, height);
    };
    auto fromTop = [&](Vector2 position) { return Vector2(position.x, size.y - position.y); };
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP: key(keyOf(event.key.keysym.scancode), event.type == SDL_KEYDOWN, event.key.repeat); return true;
    case SDL_TEXTINPUT: text(event.text.text); return true;
    case SDL_MOUSEMOTION: {
        if (event.motion.which == SDL_TOUCH_MOUSEID) return true;
        // The captured mouse reports its motion even while the player works in another window.
        if (devices().mouseCaptured && !SDL_GetKeyboardFocus()) return true;
        Vector2 motion(event.motion.xrel, event.motion.yrel);
        // The captured mouse turns the view as far in a sharper picture.
        if (!devices().mouseCaptured) motion = pixels(event.motion.windowID, event.motion.xrel, event.motion.yrel);
        mouseMoved(fromTop(pixels(event.motion.windowID, event.motion.x, event.motion.y)), {motion.x, -motion.y});
        return true;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
        if (event.button.which == SDL_TOUCH_MOUSEID) return true;
        Key button = event.button.button == SDL_BUTTON_LEFT     ? Key::Mouse0
                     : event.button.button == SDL_BUTTON_RIGHT  ? Key::Mouse1
                     : event.button.button == SDL_BUTTON_MIDDLE ? Key::Mouse2
                                                                : Key::None;
        key(button, event.type == SDL_MOUSEBUTTONDOWN);
        return true;
    }
    case SDL_MOUSEWHEEL:
        wheel(event.wheel.preciseY * (event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1 : 1));
        return true;
    case SDL_FINGERDOWN:
        touchDown(event.tfinger.fingerId, fromTop(Vector2(event.tfinger.x, event.tfinger.y) * size));
        return true;
    case SDL_FINGERMOTION:
        touchMoved(event.tfinger.fingerId, fromTop(Vector2(event.tfinger.x, event.tfinger.y) * size));
        return true;
    case SDL_FINGERUP: touchUp(event.tfinger.fingerId); return true;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) focusLost();
        return false;
    default: return false;
    }
}

void screenSize(Vector2 pixels) { devices().screenSize = pixels; }
void beginFrame() { devices().beginFrame(); }
void reset() { devices() = Devices(); }

}
