#pragma once

#include "game/weapons/PlacedDevice.h"

#include <map>

namespace tess {

// A place that heals its placer and his side for a while.
class HillZone : public PlacedDevice {
    COMPONENT(HillZone, PlacedDevice)

public:
    float dilayHill = 1;    // seconds between two doses
    int hillCount = 5;      // health in each
    int timeLive = 30;      // seconds

protected:
    void start() override;
    void triggerStayed(Collider& other) override;

private:
    void DestroyToTimer() { remove(); }
    std::map<int, float> nextDamage;    // by network id, the time of the next dose
};

}
