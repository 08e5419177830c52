#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Hides its object where the platform has nothing of what that leads to.
class Offered : public Component {
    COMPONENT(Offered, Component)

public:
    bool coins = false, packs = false, videos = false;

protected:
    void created() override;
};

}
