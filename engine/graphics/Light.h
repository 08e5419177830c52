#pragma once

#include "engine/scene/Component.h"

namespace tess {

// A lamp, a muzzle flash, an explosion: light from a point, added to that of the day.
class Light : public Component {
    COMPONENT(Light, Component)

public:
    Color color;
    float intensity = 1;
    float range = 8;
    bool perPixel = true;    // else only at the corners of what it lights, which is cheaper

    static const std::vector<Light*>& live();

protected:
    void enabled() override;
    void disabled() override;
};

}
