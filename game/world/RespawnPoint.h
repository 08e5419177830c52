#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"

namespace tess {

// A place of a map where a monster or a vehicle appears. Some time after its end, the next one appears.
class RespawnPoint : public Component {
    COMPONENT(RespawnPoint, Component)

public:
    int x = 0, y = 0, z = 0;    // the cell of its place
    void Init();                // takes the cell from the position, once
    int kind = 0;               // row of the table of monsters or vehicles in the root object
    List<int> secToRespawn{10, 30, 60, 120, 300, 600, 1800, 99'999'999};
    int respawnTime = 0;    // which of them

    float delay() const { return static_cast<float>(secToRespawn[respawnTime]); }
    void configure(Object& appeared, int number) const;    // tells the new object the number of its place

protected:
    void start() override { Init(); }

private:
    bool initialized = false;
};

}
