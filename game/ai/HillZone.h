#pragma once

#include "game/weapons/PlacedDevice.h"

#include <map>

namespace tess {

// A zone that heals its owner and his team for some time.
class HillZone : public PlacedDevice {
    COMPONENT(HillZone, PlacedDevice)

public:
    float dilayHill = 1;    // seconds between two doses
    int hillCount = 5;      // health of each dose
    int timeLive = 30;      // seconds

protected:
    void start() override;
    void triggerStayed(Collider& other) override;

private:
    void DestroyToTimer() { remove(); }
    std::map<int, float> nextDamage;    // game time of the next dose, by network id
};

}
