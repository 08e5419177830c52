#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Lets arrivals open their dialogs in the main menu, and adds what was paid with real money.
class ArrivalsScript : public Component {
    COMPONENT(ArrivalsScript, Component)

protected:
    void update() override;
};

}
