#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Flies freely with W A S D and the mouse. The back-quote key frees the cursor and takes it again.
class FlyCamera : public Component {
    COMPONENT(FlyCamera, Component)

public:
    float Speed = 1, MouseSensitivity = 1;
    bool InvertMouse = false;

protected:
    void start() override;
    void update() override;
    void destroyed() override;
};

}
