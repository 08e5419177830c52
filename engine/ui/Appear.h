#pragma once

#include "engine/scene/Component.h"

namespace tess {

// A short movement whenever its object is shown: a panel fades in, anything else grows a little.
class Appear : public Component {
    COMPONENT(Appear, Component)

public:
    float seconds = 0.12f;
    float fromScale = 0.94f;

protected:
    void enabled() override;
};

}
