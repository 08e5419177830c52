#pragma once

#include "engine/animation/Animator.h"
#include "engine/ui/Widget.h"

#include <optional>

// The behaviour of figures in the menu's rooms.
namespace tess {

// Shows the player's figure in a free area of a page. Dragging turns the figure.
class FigureStage : public Component {
    COMPONENT(FigureStage, Component)

public:
    Ref<Widget> stage;    // the area; the figure stands in its middle

    static constexpr float firstYaw = 33;    // degrees
    void turnTo(float yaw) { yaw_ = yaw; }
    void turnBy(float degrees) { yaw_ += degrees; }
    void CharRight() { turnBy(-45); }
    void CharLeft() { turnBy(45); }
    // Call in each frame. The turntable brings the stand of this appearance to the front. The street's camera moves until
    // the figure is in the middle of `stage`, and comes closer by `nearer`.
    void show(int look, Vector3 nearer = Vector3(0));

protected:
    void created() override;
    void disabled() override;

private:
    void turnTable(const List<Ref<Object>>& stands, size_t front) const;
    void lookPast(Vector3 nearer);
    float yaw_ = firstYaw;
    std::optional<Vector3> street_;    // place of the camera before this page was open
};

// Makes the figure breathe slowly.
class MenuCharScript : public Component {
    COMPONENT(MenuCharScript, Component)

protected:
    void start() override;
};

// Makes the figure look at the pointer.
class MenuPlayerFolow : public Component {
    COMPONENT(MenuPlayerFolow, Component)

public:
    Ref<Animator> anim;    // if not set, the animator of this object

protected:
    void start() override;
    void update() override;
    void posed() override;

private:
    void findTarget();
    Vector3 worldPos{0}, worldPos0{0};
};

}
