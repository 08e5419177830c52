#pragma once

#include "game/world/RespawnPoint.h"

namespace tess {

// A place where a vehicle appears.
class TransportRespawnScript : public RespawnPoint {
    COMPONENT(TransportRespawnScript, RespawnPoint)

public:
    void OrderToCreateTransport();    // called on the master
    void SaveTransportRespawn() {}

protected:
    void update() override;

private:
    int number();    // among the places of the map
    float nextTry_ = 0;
};

}
