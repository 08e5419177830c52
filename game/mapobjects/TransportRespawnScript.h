#pragma once

#include "engine/scene/Component.h"

namespace tess {

// A place where a vehicle appears.
class TransportRespawnScript : public Component {
    COMPONENT(TransportRespawnScript, Component)

public:
    int x = 0, y = 0, z = 0;    // its cell
    void SaveTransportRespawn() {}
};

}
