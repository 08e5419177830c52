#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Tells a player that nobody else is in his battle yet, where there is nothing to do alone.
class HUDAlone : public Component {
    COMPONENT(HUDAlone, Component)

public:
    Ref<Object> line;

protected:
    void update() override;
};

}
