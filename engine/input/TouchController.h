#pragma once

#include "engine/input/Input.h"
#include "engine/scene/Component.h"

#include <functional>

namespace tess {

// A finger as sticks and zones see it. Their positions are counted from the top left corner of the screen.
struct TouchFinger {
    int number = 0;
    Vector2 position{0};    // pixels
    Vector2 motion{0};
    bool came = false;    // in this frame
    bool gone = false;
    Vector2 start{0};
    float since = 0;    // realTime()
};

// A part of the screen, with the fingers that came down in it.
class TouchZone : public Component {
    COMPONENT(TouchZone, Component)

public:
    Name name;
    Rect area{0, 0, 1, 1};    // fractions of the screen
    bool widgets = false;     // takes the fingers on widgets, wherever those are, and no others
    bool watches = false;     // sees the fingers of its area also when something else has taken them

    // Fingers count in the order of their arrival. One that came and went within the frame is pressed, too.
    bool pressed(size_t finger = 0) const;
    bool justPressed() const;
    bool dragged() const { return dragDelta() != Vector2(0); }
    Vector2 dragDelta() const;    // in this frame, of the only finger; 1 is the width of the screen
    bool justTapped() const { return tapped_; }
    Vector2 tapPosition() const { return tapPosition_; }    // pixels

private:
    friend class TouchController;
    void beginFrame();
    void follow(const TouchFinger& finger);

    std::vector<TouchFinger> fingers_;
    bool tapped_ = false;
    Vector2 tapPosition_{0};
};

// A thumb stick. Its base rests at home and jumps to where a finger grabs it.
class TouchStick : public Component {
    COMPONENT(TouchStick, Component)

public:
    Rect area{0, 0.3f, 0.4f, 0.7f};    // where it can be grabbed, fractions of the screen
    Vector2 home{0.14f, 0.74f};
    float size = 0.32f;    // of the base; 1 is the height of the screen
    Color idleColor{1, 1, 1, 1};
    Color pressedColor{1, 0.85f, 0.45f, 1};
    float idleAlpha = 0.45f;

    bool pressed() const { return pressed_; }
    bool justPressed() const { return pressed_ && !wasPressed_; }
    Vector2 vector() const { return vector_; }    // x right, y forward, no longer than 1
    float pull() const { return pull_; }          // how far the finger is from the middle; 1 is the rim of the base

    // Places and colours of the stick as it is drawn now.
    Rect base() const;    // pixels
    Color baseColor() const { return lerp(idleColor, pressedColor, glow_); }
    float baseAlpha() const { return lerp(idleAlpha, 1, glow_); }

private:
    friend class TouchController;
    void beginFrame(bool leftHanded);
    void follow(const TouchFinger& finger);
    void followKeys();

    int finger_ = -1;
    Vector2 center_{0};
    bool pressed_ = false;
    bool wasPressed_ = false;
    Vector2 vector_{0};
    float pull_ = 0;
    float glow_ = 0;
};

// The sticks and zones on its object, counted in their order. Movement and look reach the game only through them. On a
// desktop W A S D move stick 0, the captured mouse drags zone 0, all other keys press the zone of the widgets, and the
// free mouse is a finger, so that the same game code serves both.
class TouchController : public Component, private input::FrameWatcher {
    COMPONENT(TouchController, Component)

public:
    float alpha = 1;            // of everything it shows
    bool leftHanded = false;    // mirrors it

    Ref<TouchStick> stick(size_t index) const;
    Ref<TouchZone> zone(size_t index) const;
    Ref<TouchZone> zone(Name name) const;    // none when there is none of that name

    // Whether a widget that stands for the zone lies at these pixels. A finger on it reaches the zone of the widgets and
    // no other one.
    using HitTest = std::function<bool(Name zone, Vector2 position)>;
    void setHitTest(HitTest hitTest) { hitTest_ = std::move(hitTest); }

protected:
    void enabled() override;
    void disabled() override;

private:
    void inputChanged() override;
    void place(const TouchFinger& finger, const std::vector<Ref<TouchStick>>& sticks,
               const std::vector<Ref<TouchZone>>& zones);
    bool within(Rect area, Vector2 pixels) const;

    HitTest hitTest_;
    bool keysHeld_ = false;
};

}
