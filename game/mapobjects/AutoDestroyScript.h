#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Removes its object after a while. The object returns to the pool, or its owner's client destroys it in the room.
class AutoDestroyScript : public Component {
    COMPONENT(AutoDestroyScript, Component)

public:
    float timeToDestroy = 1;    // seconds
    bool random = false;        // true: after a random time between these two
    float randomMin = 1, randomMax = 2;
    bool nonDestroy = false;

protected:
    void start() override;

private:
    void DestroyDelay();
};

}
