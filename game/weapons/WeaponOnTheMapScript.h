#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Lets a thing float and turn, so that players see it from afar.
class WeaponOnTheMapScript : public Component {
    COMPONENT(WeaponOnTheMapScript, Component)

public:
    float height = 0.5f;                                     // metres above its parent
    float flyingHeightAmp = 0.2f, flyingHeightPeriod = 2;    // metres, seconds
    float flyingRotationSpeed = 1.5f;                        // degrees a second

protected:
    void update() override;
};

}
