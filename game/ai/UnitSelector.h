#pragma once

#include "engine/scene/Component.h"

namespace tess {

class NavigationAgent;

// Sends an agent to where one clicks, to try out a map's ways.
class UnitSelector : public Component {
    COMPONENT(UnitSelector, Component)

public:
    Ref<NavigationAgent> navMeshAgent;

protected:
    void update() override;
};

}
