#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Makes bots jump that pass it in its forward direction, over a gap or onto a ledge.
class JumpTrigger : public Component {
    COMPONENT(JumpTrigger, Component)

public:
    float jumpForce = 5;    // metres a second

protected:
    void triggerEntered(Collider& other) override;
};

}
