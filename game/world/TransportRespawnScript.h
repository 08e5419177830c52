#pragma once

#include "game/world/RespawnPoint.h"

namespace tess {

// A place where a vehicle appears.
class TransportRespawnScript : public RespawnPoint {
    COMPONENT(TransportRespawnScript, RespawnPoint)

public:
    void OrderToCreateTransport();    // called on the master
    void SaveTransportRespawn() {}
};

}
