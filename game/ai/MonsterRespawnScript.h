#pragma once

#include "engine/scene/Component.h"

namespace tess {

// A place where monsters appear.
class MonsterRespawnScript : public Component {
    COMPONENT(MonsterRespawnScript, Component)

public:
    int x = 0, y = 0, z = 0;    // its cell
};

}
