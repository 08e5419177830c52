#pragma once

#include "engine/scene/Component.h"

namespace tess {

class NavigationAgent;

// Walks around a map, to test its ways.
class BotMoveScript : public Component {
    COMPONENT(BotMoveScript, Component)

public:
    Ref<NavigationAgent> agent;

protected:
    void created() override;
    void update() override;
};

}
