#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Tells a player that nobody is there to fight against yet.
class HUDAlone : public Component {
    COMPONENT(HUDAlone, Component)

public:
    Ref<Object> line;

protected:
    void update() override;
};

}
