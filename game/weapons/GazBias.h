#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Gas that is heavier than air: a cloud sinks slowly to the ground below it.
class GazBias : public Component {
    COMPONENT(GazBias, Component)

protected:
    void start() override;
    void update() override;

private:
    Vector3 pos{0};
};

}
