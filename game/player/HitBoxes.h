#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Gives the figure on the same object a collider for each joint of its model, for shots to hit.
class HitBoxes : public Component {
    COMPONENT(HitBoxes, Component)

protected:
    void created() override;
};

}
