#pragma once

#include "engine/base/Type.h"

namespace tess {

// Values that several weapons share.
class WeaponConfig : public Resource {
    RECORD(WeaponConfig, Resource)

public:
    float muzzleTime = 0.2f;    // seconds for which a muzzle flash shows
};

}
