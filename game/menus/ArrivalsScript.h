#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Opens the dialogs of new things in the main menu, one after the other. It also adds things that were paid with real money.
class ArrivalsScript : public Component {
    COMPONENT(ArrivalsScript, Component)

public:
    void FindsNoPlace(const std::vector<int>& thing);    // kind and number of a new thing that isn't carried

protected:
    void update() override;
};

}
