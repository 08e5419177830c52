#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Opens the dialogs of new things in the main menu, one after the other. It also adds things that were paid with real money.
class ArrivalsScript : public Component {
    COMPONENT(ArrivalsScript, Component)

protected:
    void update() override;
};

}
