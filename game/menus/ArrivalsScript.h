#pragma once

#include "engine/base/Clock.h"
#include "engine/scene/Component.h"

namespace tess {

// Opens the dialogs of new things in the main menu, one after the other. It also adds things that were paid with real money.
class ArrivalsScript : public Component {
    COMPONENT(ArrivalsScript, Component)

protected:
    void enabled() override { quietSince_ = gameTime(); }
    void update() override;

private:
    void tellOfPlaceless();
    float quietSince_ = 0;    // game time of the last message in the menu
};

}
