#pragma once

#include "engine/scene/Component.h"

namespace tess {

class NavigationAgent;

// Roams a map, to try out its ways.
class BotMoveScript : public Component {
    COMPONENT(BotMoveScript, Component)

public:
    Ref<NavigationAgent> agent;

protected:
    void created() override;
    void update() override;
};

}
