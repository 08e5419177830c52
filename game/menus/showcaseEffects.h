#pragma once

#include "engine/graphics/Camera.h"
#include "engine/graphics/LensFlare.h"
#include "engine/scene/Template.h"

namespace tess {

// Lets a lens flare shine by how its lamp is looked at.
class LensDir : public Component {
    COMPONENT(LensDir, Component)

public:
    Ref<LensFlare> lf;
    float mul = 1;                            // brightness
    float superBarrier = 0.9f, superMul = 10; // beyond that part of a half turn it is this much brighter still
    bool Directional = false;                 // the lamp shines in one direction

    // angle: between the two directions, in degrees.
    float brightnessAt(float angle, float distance) const;

protected:
    void start() override;
    void update() override;
};

// Fireworks around its object, for as long as it is on.
class LevelUpEffectScript : public Component {
    COMPONENT(LevelUpEffectScript, Component)

public:
    Asset<Template> fireWorks;
    float radius = 30;
    float time = 4;    // seconds for that many
    int numFireWorks = 50;

protected:
    void update() override;

private:
    float nextFireWorkTime = 0;
};

}
