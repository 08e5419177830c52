#pragma once

#include "engine/animation/Animator.h"
#include "engine/input/TouchController.h"
#include "engine/physics/CharacterController.h"

namespace tess::samples {

// Walks, jumps and shoots as the touch controller says: W A S D or the stick, the mouse or a finger, Space and the left
// mouse button. A click captures the mouse, Escape frees it, 1 to 4 change the weapon's hold.
class Walker : public Component {
    COMPONENT(Walker, Component)

public:
    Ref<TouchController> controls;
    Ref<Object> camera;    // turns with the pitch of the view
    Ref<Object> gun;       // goes into the right hand
    float runSpeed = 5;    // metres a second
    float jumpSpeed = 4.2f;
    int weapon = 2;

    void AEStopJump() {}

protected:
    void start() override;
    void update() override;

private:
    void look();
    void move();
    void act();

    Ref<Animator> animator_;
    Ref<CharacterController> controller_;
    float pitch_ = 0;
    float rise_ = 0;    // speed upwards
    float nextShot_ = 0;
};

}
