#pragma once

#include "engine/base/Type.h"

namespace tess {

// What weapons of one kind share.
class WeaponConfig : public Resource {
    RECORD(WeaponConfig, Resource)

public:
    float muzzleTime = 0.2f;    // seconds that the flash is seen
};

}
