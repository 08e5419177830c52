#pragma once

#include "engine/scene/Component.h"

namespace tess {

class Light;

// The picture of an explosion. It throws near things about, also corpses and wrecks that the blast has just made.
class ExplosionScript : public Component {
    COMPONENT(ExplosionScript, Component)

public:
    float explosionRadius = 10;    // metres
    float force = 100;             // impulse in the middle
    Ref<Light> light;              // fades after the explosion

    void DoExplosion();

protected:
    void start() override;
    void update() override;
};

// A burning piece of an explosion. It flies out, slows down and sinks.
class ExplosionTrailScript : public Component {
    COMPONENT(ExplosionTrailScript, Component)

public:
    float speed = 10;         // metres a second, in any direction
    float timeOfLife = 3;     // seconds of flight, until the piece only sinks
    float gravitation = 1;    // metres a second

protected:
    void start() override;
    void update() override;

private:
    float startTime = 0;
    Vector3 dir{0};
};

}
