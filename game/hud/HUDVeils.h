#pragma once

#include "engine/ui/Image.h"

namespace tess {

// Pictures such as pain and water in front of this client's avatar. They lie over the scene and under the displays.
class HUDVeils : public Component {
    COMPONENT(HUDVeils, Component)

public:
    List<Ref<Image>> layers;    // one image for each veil that can be shown at once

protected:
    void update() override;
};

}
