#pragma once

#include "engine/graphics/Camera.h"
#include "engine/graphics/LensFlare.h"
#include "engine/scene/Template.h"

namespace tess {

// The brightness of a lens flare, which depends on the angle and the distance from which the camera sees the lamp.
class LensDir : public Component {
    COMPONENT(LensDir, Component)

public:
    Ref<LensFlare> lf;
    float mul = 1;                               // brightness
    float superBarrier = 0.9f, superMul = 10;    // above this share of a half turn, the flare is brighter by superMul
    bool Directional = false;                    // the lamp shines in one direction only

    // `angle` lies between the lamp's and the camera's direction, in degrees.
    float brightnessAt(float angle, float distance) const;

protected:
    void start() override;
    void update() override;
};

// Shows fireworks around its object while it is enabled.
class LevelUpEffectScript : public Component {
    COMPONENT(LevelUpEffectScript, Component)

public:
    Asset<Template> fireWorks;
    float radius = 30;
    float time = 4;    // seconds for all of the fireworks
    int numFireWorks = 50;

protected:
    void update() override;

private:
    float nextFireWorkTime = 0;
};

}
