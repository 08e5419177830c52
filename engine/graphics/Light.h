#pragma once

#include "engine/scene/Component.h"

namespace tess {

// A point light: a lamp, a muzzle flash, an explosion. It is added to the daylight.
class Light : public Component {
    COMPONENT(Light, Component)

public:
    Color color;
    float intensity = 1;
    float range = 8;
    bool perPixel = true;    // false: lights only the corners of triangles, which is faster

    static const std::vector<Light*>& live();

protected:
    void enabled() override;
    void disabled() override;
};

}
