#pragma once

#include "game/weapons/BulletScript.h"

namespace tess {

// A shot that hurts a little and freezes its victim for a moment.
class FreezeBullet : public BulletScript {
    COMPONENT(FreezeBullet, BulletScript)

public:
    Asset<Template> sparkles;
    float freezeTime = 1;    // seconds

protected:
    void start() override;
};

}
