#pragma once

#include "game/world/ActionAreaScript.h"

namespace tess {

// Carries upwards whoever steps in, as long as it runs.
class LiftScript : public ActionAreaScript {
    COMPONENT(LiftScript, ActionAreaScript)

public:
    float liftSpeed = 15;    // metres a second that each second adds, gravity apart
    float topSpeed = 4.5f;    // so that nobody is thrown out above

protected:
    void triggerStayed(Collider& other) override;
};

}
