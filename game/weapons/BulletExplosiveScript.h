#pragma once

#include "game/weapons/BulletScript.h"

namespace tess {

// A shot that bursts at its end. Nearer victims take more damage.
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
