#pragma once

#include "game/world/ActionAreaScript.h"

namespace tess {

// Carries avatars upwards while it is on, and holds them at its top.
class LiftScript : public ActionAreaScript {
    COMPONENT(LiftScript, ActionAreaScript)

public:
    float liftSpeed = 15;    // metres a second that each second adds, gravity apart
    float topSpeed = 4.5f;

protected:
    void triggerStayed(Collider& other) override;
};

}
