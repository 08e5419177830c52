#pragma once

#include "engine/animation/Animator.h"

// What the figures in the rooms of the menu do.
namespace tess {

// The turntable brings one stand to the front, and its figure turns to that yaw; a step towards it for each frame.
void turnFigures(const List<Ref<Object>>& stands, size_t front, float yaw);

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
