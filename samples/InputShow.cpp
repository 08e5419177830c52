/*
 * Shows what the input layer reports, and lets touch controls steer a camera. Each update() logs
 * the new events, passes the touch zone on as "Fire1" and moves the camera; gui() then draws the
 * stick, button, fingers and axes from the current state. The button's rectangle is shared by the
 * hit test and the drawing, so what is seen is what can be touched.
 */
#include "samples/InputShow.h"

#include "engine/base/format.h"
#include "engine/graphics/Texture.h"
#include "engine/gui/Gui.h"
#include "engine/scene/Object.h"

#include <algorithm>

namespace tess::samples {

namespace {

// On a screen of 1000 by 500 this is a button of 120 by 100 at (800, 300).
constexpr Rect fireButton{0.8f, 0.6f, 0.12f, 0.2f};    // fractions of the screen, from the top left

// Tints a plain white texture, then sets the colour back so that later controls are not tinted
// too.
void fill(Rect place, Color color) {
    static const Asset<Texture> white = plainTexture({255, 255, 255, 255});
    gui::setColor(color);
    gui::picture(place, white);
    gui::setColor({});
}

Rect around(Vector2 center, float size) { return {center.x - size / 2, center.y - size / 2, size, size}; }

Rect onScreen(Rect fractions) {
    Vector2 size = input::screenSize();
    return {fractions.x * size.x, fractions.y * size.y, fractions.width * size.x, fractions.height * size.y};
}

std::string nameOf(Key key) {
    for (const auto& [name, code] : enumNames(key)) {
        if (code == static_cast<int>(key)) return name;
    }
    return "?";
}

}

void InputShow::describe(Describe<InputShow>& show) {
    show.field("controls", &InputShow::controls).field("camera", &InputShow::camera);
}

void InputShow::created() {
    // The size of the screen is asked for at each test, so the zone follows when it changes.
    controls->setHitTest(
        [](Name zone, Vector2 place) { return zone == Name("ZONE") && onScreen(fireButton).contains(place); });
}

void InputShow::update() {
    for (const input::Event& event : input::events()) {
        using Kind = input::Event::Kind;
        std::string line;
        if (event.kind == Kind::keyDown) line = nameOf(event.key) + (event.repeated ? " again" : " down");
        if (event.kind == Kind::keyUp) line = nameOf(event.key) + " up";
        if (event.kind == Kind::text) line = "text " + event.text;
        if (event.kind == Kind::wheel) line = "wheel " + shortest(event.amount);
        if (event.kind == Kind::touchDown) line = "finger " + std::to_string(event.finger) + " down";
        if (event.kind == Kind::touchUp) line = "finger " + std::to_string(event.finger) + " up";
        // The newest line goes to the front, so the cut to nine below drops the oldest. Other
        // kinds of event leave the line empty and are not logged.
        if (!line.empty()) log_.push_front(line);
    }
    if (log_.size() > 9) log_.resize(9);

    if (input::pressed(Key::Escape)) input::captureMouse(false);
    // Called every frame with the present state, so letting go of the zone also releases the axis.
    input::hold("Fire1", controls->zone("ZONE")->pressed());
    Vector2 drag = controls->zone(0)->dragDelta() * 200.f, way = controls->stick(0)->vector() * 4.f * frameTime();
    Transform& view = camera->transform();
    Vector3 angles = view.localAngles();
    // The tilt is brought to a signed angle before the clamp: 350 degrees counts as -10, where the
    // bare number would jump to 60.
    view.setLocalAngles({std::clamp(angleDifference(0, angles.x) + drag.y, -60.f, 60.f), angles.y + drag.x, 0});
    // Only the turn around the upright axis is used, so the camera keeps its height when it looks
    // up or down. The stick's y becomes the way forward.
    Quaternion level = rotationFromAngles({0, angles.y, 0});
    view.setPosition(view.position() + level * Vector3(way.x, 0, way.y));

    // A closed keyboard is read once and then dropped, which also brings back the button that
    // opens it.
    if (keyboard_ && !keyboard_->open()) {
        typed_ = keyboard_->done() ? keyboard_->text() : "(cancelled)";
        keyboard_ = nullptr;
    }
}

void InputShow::gui() {
    drawTouches();
    drawState();
}

void InputShow::drawTouches() const {
    const TouchStick& stick = *controls->stick(0);
    Rect base = stick.base();
    Color color = stick.baseColor();
    color.a *= controls->alpha * stick.baseAlpha() * 0.5f;
    fill(base, color);
    Vector2 middle(base.x + base.width / 2, base.y + base.height / 2);
    color.a = 0.9f;
    // The stick's y points up and the screen's points down, hence the minus. With a base 200 wide
    // and the stick fully up, the knob is 70 wide and its middle lies 100 above that of the base.
    fill(around(middle + Vector2(stick.vector().x, -stick.vector().y) * base.width * 0.5f, base.width * 0.35f), color);

    bool fires = input::axis("Fire1") != 0;
    fill(onScreen(fireButton), fires ? Color{1, 0.35f, 0.3f, 0.9f} : Color{1, 1, 1, 0.35f});
    Rect text = onScreen(fireButton);
    gui::label({text.x + 12, text.y + text.height / 2 - 12, text.width, 24}, "FIRE");

    // Input positions count from the bottom and gui ones from the top: on a screen 600 high, 100
    // becomes 500.
    auto fromTop = [](Vector2 position) { return Vector2(position.x, input::screenSize().y - position.y); };
    for (const input::Touch& touch : input::touches()) {
        fill(around(fromTop(touch.position), 46), {1, 0.7f, 0.2f, 0.8f});
        Vector2 place = fromTop(touch.position);
        gui::label({place.x - 4, place.y - 12, 40, 24}, std::to_string(touch.finger));
    }
    if (input::mouseCaptured()) return;
    Vector2 pointer = fromTop(input::pointer().position);
    Color cross = input::pointer().held ? Color{1, 0.35f, 0.3f, 1} : Color{1, 1, 1, 1};
    fill({pointer.x - 14, pointer.y - 1, 28, 2}, cross);
    fill({pointer.x - 1, pointer.y - 14, 2, 28}, cross);
}

void InputShow::drawState() {
    gui::box({16, 16, 270, 400});
    gui::Area area({28, 28, 246, 376});
    if (gui::button(input::mouseCaptured() ? "Escape frees the mouse" : "Capture the mouse")) input::captureMouse(true);
    // While the keyboard is open the button shows its text so far; a press opens one that starts
    // with what was typed last.
    if (gui::button(keyboard_ ? keyboard_->text() + "_" : "Open the keyboard")) keyboard_ = input::openKeyboard(typed_);
    gui::label("typed: " + typed_);
    for (const char* axis : {"Horizontal", "Vertical", "Fire1", "Jump"})
        gui::label(std::string(axis) + "  " + shortest(input::axis(axis)));
    for (const std::string& line : log_) gui::label(line);
}

}
