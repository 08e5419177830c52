#include "game/player/TessInput.h"

#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/input/TouchController.h"
#include "engine/ui/events.h"
#include "game/core/GUIConsole.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float dragScale = 40;    // "Mouse X" for a drag over the whole screen

TessKeyInput rows[] = {
    {"Fire1", Key::None},       {"Fire2", Key::Mouse1},           {"Fire3", Key::None},
    {"Jump", Key::Space, true}, {"Down", Key::LeftControl, true}, {"Sprint", Key::Q},
    {"Use", Key::E, true},      {"Escape", Key::Escape, true},    {"Weapons", Key::C},
    {"Reload", Key::R},         {"LookPlayers", Key::Z},          {"Weapons", Key::Digit1},
    {"Weapons", Key::Digit2},   {"Weapons", Key::Digit3},         {"Weapons", Key::Digit4},
    {"Weapons", Key::Digit5},   {"Weapons", Key::Digit6},         {"Weapons", Key::Digit7},
    {"Weapons", Key::Digit8},   {"Tab", Key::Tab, true},          {"F", Key::F, true},
};

template<class Match>
TessKeyInput* findRow(Match match) {
    auto row = std::find_if(std::begin(rows), std::end(rows), match);
    return row == std::end(rows) ? nullptr : row;
}

template<class Match>
void press(Match match, bool down) {
    for (TessKeyInput& row : rows) {
        if (!match(row)) continue;
        row.val = down;
        row.time = gameTime();
    }
}

Ref<TouchController> touchController() { return Tess::BCS ? Tess::BCS->tc : nullptr; }

Ref<TouchZone> touchZone(size_t index) {
    Ref<TouchController> controller = touchController();
    return controller ? controller->zone(index) : nullptr;
}

Ref<TouchStick> walkStick() {
    Ref<TouchController> controller = touchController();
    return controller ? controller->stick(TessInput::STICK_WALK) : nullptr;
}

bool isPressed(size_t zone) {
    Ref<TouchZone> found = touchZone(zone);
    return found && found->pressed();
}

bool pressedNow(const TessKeyInput& row) { return row.val != 0 && row.time == gameTime(); }

}

std::span<const TessKeyInput> TessInput::keyInput() { return rows; }

TessKeyInput* TessInput::find(Key key) {
    return key == Key::None ? nullptr : findRow([&](const TessKeyInput& row) { return row.key == key; });
}
TessKeyInput* TessInput::find(Name axis) {
    return findRow([&](const TessKeyInput& row) { return row.axis == axis; });
}

void TessInput::Press(Name axis, bool down) {
    press([&](const TessKeyInput& row) { return row.axis == axis; }, down);
}
void TessInput::Press(Key key, bool down) {
    press([&](const TessKeyInput& row) { return row.key == key; }, down);
}

bool TessInput::GetKey(Key key) {
    const TessKeyInput* row = find(key);
    return row && ((row->native && input::held(key)) || row->val != 0);
}

bool TessInput::GetKeyDown(Key key) {
    if (key == Key::Escape && Tess::console && Tess::console->takesBackKey()) return false;
    const TessKeyInput* row = find(key);
    return row && !ui::isTyping() && ((row->native && input::pressed(key)) || pressedNow(*row));
}

bool TessInput::GetKeyUp(Key key) {
    const TessKeyInput* row = find(key);
    return row && !ui::isTyping() && ((row->native && input::released(key)) || pressedNow(*row));
}

bool TessInput::GetButton(Name name) {
    const TessKeyInput* row = find(name);
    const bool isDown =
        row && row->native && (input::held(name) || input::pressed(name));    // a tap may be shorter than a frame
    return isDown || (row && row->val != 0 && isPressed(ZONE_BUTTON));
}

bool TessInput::GetButtonDown(Name name) {
    const TessKeyInput* row = find(name);
    return row && ((row->native && input::pressed(name)) || pressedNow(*row));
}

float TessInput::GetAxis(Name axis) {
    if (!Tess::BCS) return 0;
    if (const TessKeyInput* row = find(axis)) return row->val;
    static const Name horizontal = "Horizontal", vertical = "Vertical", mouseX = "Mouse X", mouseY = "Mouse Y";
    if (axis == horizontal || axis == vertical) {
        Ref<TouchStick> stick = walkStick();
        if (!stick || !stick->pressed()) return 0;
        return axis == horizontal ? stick->vector().x : stick->vector().y;
    }
    if (axis == mouseX || axis == mouseY) {
        Ref<TouchZone> zone = touchZone(ZONE_FIRE);
        if (!zone) return 0;
        Vector2 drag = zone->dragDelta() * dragScale;
        return axis == mouseX ? drag.x : -drag.y;
    }
    return 0;
}

bool TessInput::isStickOverRim() {
    constexpr float sprintPull = 1.3f, mostlyForward = 0.8f;
    Ref<TouchStick> stick = walkStick();
    return stick && stick->pull() > sprintPull && stick->vector().y > mostlyForward;
}

bool TessInput::ScreenTap(Vector2& tapPos) {
    Ref<TouchZone> zone = touchZone(ZONE_FULLSCREEN);
    bool tapped = zone && zone->justTapped();
    tapPos = tapped ? zone->tapPosition() : Vector2(0);
    return tapped;
}

bool TessInput::ScreenTouch() {
    Ref<TouchStick> stick = walkStick();
    return (stick && stick->pressed()) || isPressed(ZONE_FIRE);
}

}
