#pragma once

#include "engine/scene/Component.h"

namespace tess {

class Camera;
class CharacterController;

// The camera of a member who only watches: flies through the battle.
class Spectator : public Component {
    COMPONENT(Spectator, Component)

public:
    float flySpeed = 5;    // metres a second
    float minimumY = -90, maximumY = 90;

protected:
    void start() override;
    void update() override;

private:
    Ref<Camera> cameraComp;
    Ref<CharacterController> controller;
    float rotationX = 0, rotationY = 0;
};

}
