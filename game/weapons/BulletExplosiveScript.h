#pragma once

#include "game/weapons/BulletScript.h"

namespace tess {

// A shot that bursts where it arrives, and hurts the more the nearer.
class BulletExplosiveScript : public BulletScript {
    COMPONENT(BulletExplosiveScript, BulletScript)

public:
    Asset<Template> sparkles;
    float explosionRadius = 2;

protected:
    void start() override;
    void ForceBackRigidbodies() override { push(hitPos, hitDir * 10.f); }

private:
    void burst(Vector3 center);
};

}
