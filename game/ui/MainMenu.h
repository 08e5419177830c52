#pragma once

#include "engine/scene/Component.h"

namespace tess {

// The menu between battles.
class MainMenu : public Component {
    COMPONENT(MainMenu, Component)

protected:
    void start() override;
};

}
