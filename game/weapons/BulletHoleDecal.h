#pragma once

#include "game/core/CachedObject.h"

namespace tess {

class Decal;

// The hole that a shot leaves in a wall: one of several pictures, turned at random. It fades and goes back to the pool.
class BulletHoleDecal : public CachedObjectBehaviour {
    COMPONENT(BulletHoleDecal, CachedObjectBehaviour)

public:
    float lifetime = 10;          // seconds
    float fadeoutpercent = 80;    // how fast it fades: of its lifetime, in each frame
    bool randomRotation = true;
    Ref<Decal> spriteRenderer;

    static constexpr size_t most = 40;    // at the same time; the oldest gives way

protected:
    void enabled() override;
    void disabled() override;

private:
    Routine holeUpdate();
};

}
