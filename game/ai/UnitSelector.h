#pragma once

#include "engine/scene/Component.h"

namespace tess {

class NavigationAgent;

// Sends an agent to the place of a mouse click, to test a map's ways.
class UnitSelector : public Component {
    COMPONENT(UnitSelector, Component)

public:
    Ref<NavigationAgent> navMeshAgent;

protected:
    void update() override;
};

}
