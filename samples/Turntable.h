#pragma once

#include "engine/scene/Component.h"

namespace tess::samples {

// Turns its object round and round.
class Turntable : public Component {
    COMPONENT(Turntable, Component)

public:
    float speed = 30;    // degrees a second

protected:
    void update() override;
};

}
