#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Leads from a trigger to what it switches.
class WireScript : public Component {
    COMPONENT(WireScript, Component)

public:
    int trigger = 0;    // its id
    int delay = 0;
    int targetType = 0;    // 1: the action area with the id `target`, 2: the trigger, 4: the cell
    int target = 0;
    int id = 0;

    void SetParameters(int triggerId_1, int triggerId_2, int delay, int targetType, int xt, int yt, int zt, int id);
};

}
