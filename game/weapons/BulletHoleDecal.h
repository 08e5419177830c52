#pragma once

#include "game/core/CachedObject.h"

namespace tess {

class Decal;

// The hole that a shot leaves in a wall: one of several pictures, turned at random. It fades and goes back to the pool.
class BulletHoleDecal : public CachedObjectBehaviour {
    COMPONENT(BulletHoleDecal, CachedObjectBehaviour)

public:
    float lifetime = 10;          // seconds
    float fadeoutpercent = 80;    // rate of fading in a frame, as a percentage of the lifetime
    bool randomRotation = true;
    Ref<Decal> spriteRenderer;

    static constexpr size_t most = 40;    // holes at the same time; a new one removes the oldest

protected:
    void enabled() override;
    void disabled() override;

private:
    Routine holeUpdate();
};

}
