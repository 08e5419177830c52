#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Moves a panel to a local position, fast at first, and ends exactly there. It takes the place of a spring that still runs.
class SpringPanel : public Component {
    COMPONENT(SpringPanel, Component)

public:
    static void begin(Object& panel, Vector3 target, float strength = 8);
    static void stop(Object& panel);

    Vector3 target{0};
    float strength = 8;

protected:
    void lateUpdate() override;
};

}
