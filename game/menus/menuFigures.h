#pragma once

#include "engine/animation/Animator.h"
#include "engine/ui/Widget.h"

#include <optional>

// Behaviour of the figures in the menu's rooms.
namespace tess {

// The player's figure on a page that leaves room for it. A drag turns it.
class FigureStage : public Component {
    COMPONENT(FigureStage, Component)

public:
    Ref<Widget> stage;    // in whose middle it stands

    static constexpr float firstYaw = 33;    // degrees
    void turnTo(float yaw) { yaw_ = yaw; }
    void turnBy(float degrees) { yaw_ += degrees; }
    // In each frame: the turntable brings the stand of that look to the front, and the street's camera moves until the figure
    // stands in the middle, so much nearer.
    void show(int look, Vector3 nearer = Vector3(0));

protected:
    void created() override;
    void disabled() override;

private:
    void turnTable(const List<Ref<Object>>& stands, size_t front) const;
    void lookPast(Vector3 nearer);
    float yaw_ = firstYaw;
    std::optional<Vector3> street_;    // where the camera stands otherwise
};

// Breathes slowly.
class MenuCharScript : public Component {
    COMPONENT(MenuCharScript, Component)

protected:
    void start() override;
};

// Looks at the pointer.
class MenuPlayerFolow : public Component {
    COMPONENT(MenuPlayerFolow, Component)

public:
    Ref<Animator> anim;    // that of its object, when none is given

protected:
    void start() override;
    void update() override;
    void posed() override;

private:
    void findTarget();
    Vector3 worldPos{0}, worldPos0{0};
};

}
