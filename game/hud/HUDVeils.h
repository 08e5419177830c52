#pragma once

#include "engine/ui/Image.h"

namespace tess {

// Pain, water and whatever else clouds the own avatar's sight, over the world and under all that the player reads.
class HUDVeils : public Component {
    COMPONENT(HUDVeils, Component)

public:
    List<Ref<Image>> layers;    // as many as can lie over each other

protected:
    void update() override;
};

}
