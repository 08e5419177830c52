#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Gives the figure beside it what shots meet: a box for each joint of its model.
class HitBoxes : public Component {
    COMPONENT(HitBoxes, Component)

protected:
    void created() override;
};

}
