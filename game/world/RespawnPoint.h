#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"

namespace tess {

// A place of a map where monsters or a vehicle appear again some time after the last one is gone.
class RespawnPoint : public Component {
    COMPONENT(RespawnPoint, Component)

public:
    int x = 0, y = 0, z = 0;    // its cell
    int kind = 0;               // a row of the root object's table
    List<int> secToRespawn{10, 30, 60, 120, 300, 600, 1800, 99'999'999};
    int respawnTime = 0;    // which of them

    float delay() const { return static_cast<float>(secToRespawn[respawnTime]); }
    void configure(Object& appeared, int number) const;    // tells it where it comes from
};

}
