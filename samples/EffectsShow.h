#pragma once

#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Template.h"

namespace tess::samples {

// Shoots at a wall for ever: flash, trace, sparks and a hole for each shot.
class TargetPractice : public Component {
    COMPONENT(TargetPractice, Component)

public:
    Ref<Object> muzzle;
    Ref<Object> wall;    // its x and y axes span what is shot at
    Ref<LineRenderer> trace;
    Asset<Template> hit, hole;

protected:
    void start() override { startRoutine(shoot()); }

private:
    Routine shoot();
};

// A panel that lets off effects.
class EffectsPanel : public Component {
    COMPONENT(EffectsPanel, Component)

public:
    List<Asset<Template>> effects;
    Ref<Object> place;
    Ref<Object> fire, jetPack;

protected:
    void start() override;
    void gui() override;

private:
    void Explode();
    bool burns_ = true, flies_ = false;
};

}
