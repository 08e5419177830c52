#include "engine/input/TouchController.h"

#include "engine/input/Devices.h"
#include "engine/scene/Object.h"

#include <algorithm>

namespace tess {

namespace {

constexpr int mouse = 1000, keys = 1001;       // numbers of the fingers that a desktop's devices stand for
constexpr float mousePixelsPerWidth = 3000;    // of the captured mouse: its speed doesn't depend on the size of the window
constexpr float tapSeconds = 0.3f;
constexpr float tapDistance = 0.02f;    // widths of the screen
constexpr float glowSeconds = 0.12f;

std::vector<TouchFinger> fingers() {
    float height = input::screenSize().y;
    auto fromTop = [&](Vector2 position) { return Vector2(position.x, height - position.y); };
    std::vector<TouchFinger> all;
    for (const input::Touch& touch : input::touches())
        all.push_back(
            {touch.finger, fromTop(touch.position), {touch.motion.x, -touch.motion.y}, touch.pressed, touch.released});
    const input::Pointer& pointer = input::pointer();
    if (all.empty() && (pointer.held || pointer.released)) {
        Vector2 motion = input::mouseMotion();
        all.push_back({mouse, fromTop(pointer.position), {motion.x, -motion.y}, pointer.pressed, pointer.released});
    }
    return all;
}

bool otherKeyHeld() {
    auto held = input::devices().held | input::devices().pressed;
    for (Key key : {Key::W, Key::A, Key::S, Key::D}) held[static_cast<size_t>(key)] = false;
    if (!input::mouseCaptured()) {
        for (Key key : {Key::Mouse0, Key::Mouse1, Key::Mouse2}) held[static_cast<size_t>(key)] = false;
    }
    return held.any();
}

}

void TouchZone::describe(Describe<TouchZone>& zone) {
    zone.field("name", &TouchZone::name)
        .field("area", &TouchZone::area)
        .field("widgets", &TouchZone::widgets)
        .field("watches", &TouchZone::watches);
}

bool TouchZone::pressed(size_t finger) const {
    return finger < fingers_.size() && (!fingers_[finger].gone || fingers_[finger].came);
}

bool TouchZone::justPressed() const {
    return std::any_of(fingers_.begin(), fingers_.end(), [](const TouchFinger& finger) { return finger.came; });
}

Vector2 TouchZone::dragDelta() const {
    return fingers_.size() == 1 ? fingers_[0].motion / input::screenSize().x : Vector2(0);
}

void TouchZone::beginFrame() {
    std::erase_if(fingers_, [](const TouchFinger& finger) { return finger.gone; });
    tapped_ = false;
}

void TouchZone::follow(const TouchFinger& now) {
    for (TouchFinger& finger : fingers_) {
        if (finger.number != now.number) continue;
        finger.position = now.position;
        finger.motion = now.motion;
        finger.came = now.came;
        finger.gone = now.gone;
        if (!now.gone || realTime() - finger.since > tapSeconds) continue;
        if (glm::distance(finger.start, now.position) > tapDistance * input::screenSize().x) continue;
        tapped_ = true;
        tapPosition_ = now.position;
    }
}

void TouchStick::describe(Describe<TouchStick>& stick) {
    stick.field("area", &TouchStick::area)
        .field("home", &TouchStick::home)
        .field("size", &TouchStick::size)
        .field("idleColor", &TouchStick::idleColor)
        .field("pressedColor", &TouchStick::pressedColor)
        .field("idleAlpha", &TouchStick::idleAlpha);
}

Rect TouchStick::base() const {
    float diameter = size * input::screenSize().y;
    return {center_.x - diameter / 2, center_.y - diameter / 2, diameter, diameter};
}

void TouchStick::beginFrame(bool leftHanded) {
    wasPressed_ = pressed_;
    glow_ = moveTowards(glow_, pressed_ ? 1.f : 0.f, frameTime() / glowSeconds);
    if (finger_ >= 0) return;
    pressed_ = false;
    vector_ = {0, 0};
    pull_ = 0;
    center_ = Vector2(leftHanded ? 1 - home.x : home.x, home.y) * input::screenSize();
}

void TouchStick::followKeys() {
    if (finger_ >= 0) return;
    Vector2 way(input::held(Key::D) - input::held(Key::A), input::held(Key::W) - input::held(Key::S));
    pressed_ |= input::held(Key::D) || input::held(Key::A) || input::held(Key::W) || input::held(Key::S);
    if (way != Vector2(0)) vector_ = glm::normalize(way);
}

void TouchStick::follow(const TouchFinger& now) {
    if (now.number != finger_) return;
    Vector2 way = (now.position - center_) / (size * input::screenSize().y / 2);
    pull_ = glm::length(way);
    vector_ = Vector2(way.x, -way.y) / std::max(1.f, pull_);
    pressed_ = !now.gone || now.came;
    if (now.gone) finger_ = -1;
}

void TouchController::describe(Describe<TouchController>& controller) {
    controller.field("alpha", &TouchController::alpha).field("leftHanded", &TouchController::leftHanded);
}

void TouchController::enabled() { input::watchFrames(*this); }

void TouchController::disabled() {
    input::unwatchFrames(*this);
    for (auto& zone : object().getAll<TouchZone>()) {
        zone->fingers_.clear();
        zone->tapped_ = false;
    }
    for (auto& stick : object().getAll<TouchStick>()) {
        stick->finger_ = -1;
        stick->pressed_ = stick->wasPressed_ = false;
        stick->vector_ = {0, 0};
        stick->pull_ = 0;
    }
}

Ref<TouchStick> TouchController::stick(size_t index) const {
    auto sticks = object().getAll<TouchStick>();
    return index < sticks.size() ? sticks[index] : Ref<TouchStick>();
}

Ref<TouchZone> TouchController::zone(size_t index) const {
    auto zones = object().getAll<TouchZone>();
    return index < zones.size() ? zones[index] : Ref<TouchZone>();
}

Ref<TouchZone> TouchController::zone(Name name) const {
    for (auto& zone : object().getAll<TouchZone>()) {
        if (zone->name == name) return zone;
    }
    return {};
}

bool TouchController::within(Rect area, Vector2 pixels) const {
    Vector2 place = pixels / input::screenSize();
    if (leftHanded) place.x = 1 - place.x;
    return area.contains(place);
}

void TouchController::inputChanged() {
    auto sticks = object().getAll<TouchStick>();
    auto zones = object().getAll<TouchZone>();
    for (auto& zone : zones) zone->beginFrame();
    for (auto& stick : sticks) stick->beginFrame(leftHanded);
    for (const TouchFinger& finger : fingers()) {
        if (finger.came) place(finger, sticks, zones);
        for (auto& stick : sticks) stick->follow(finger);
        for (auto& zone : zones) zone->follow(finger);
    }

    if (!sticks.empty()) sticks[0]->followKeys();
    // A move of the captured mouse is a finger that comes and goes within the frame.
    Vector2 motion = input::mouseMotion() * input::screenSize().x / mousePixelsPerWidth;
    if (input::mouseCaptured() && !zones.empty() && motion != Vector2(0))
        zones[0]->fingers_.push_back({mouse, {0, 0}, {motion.x, -motion.y}, true, true});
    bool held = otherKeyHeld();
    for (auto& zone : zones) {
        if (!zone->widgets) continue;
        if (held && !keysHeld_) zone->fingers_.push_back({.number = keys});
        zone->follow({.number = keys, .came = held && !keysHeld_, .gone = !held});
        break;
    }
    keysHeld_ = held;
}

void TouchController::place(const TouchFinger& finger, const std::vector<Ref<TouchStick>>& sticks,
                            const std::vector<Ref<TouchZone>>& zones) {
    bool taken = false;
    auto give = [&](TouchZone& zone) {
        zone.fingers_.push_back(finger);
        zone.fingers_.back().start = finger.position;
        zone.fingers_.back().since = realTime();
        taken = true;
    };
    auto hit = [&](const TouchZone& zone) { return hitTest_ && hitTest_(zone.name, finger.position); };
    for (auto& zone : zones) {
        if (!taken && zone->widgets && hit(*zone)) give(*zone);
    }
    for (auto& stick : sticks) {
        if (taken || stick->finger_ >= 0 || !within(stick->area, finger.position)) continue;
        stick->finger_ = finger.number;
        stick->center_ = finger.position;
        taken = true;
    }
    for (auto& zone : zones) {
        if (zone->widgets || !within(zone->area, finger.position)) continue;
        if (zone->watches || (!taken && !hit(*zone))) give(*zone);
    }
}

}
