#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Ends its object after a while: back to the pool, or out of the room by whoever runs it.
class AutoDestroyScript : public Component {
    COMPONENT(AutoDestroyScript, Component)

public:
    float timeToDestroy = 1;    // seconds
    bool random = false;        // instead, any time between these two
    float randomMin = 1, randomMax = 2;
    bool nonDestroy = false;

protected:
    void start() override;

private:
    void DestroyDelay();
};

}
