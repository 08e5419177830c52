#pragma once

#include "engine/graphics/Material.h"
#include "engine/scene/Component.h"

namespace tess {

// What shows the state that a trigger has announced: both stand on its object or below it.

class TriggerAnimation : public Component {
    COMPONENT(TriggerAnimation, Component)

public:
    std::string animationON, animationOFF;    // clips by name
    void SetState(int state);
};

class TriggerChangeMaterial : public Component {
    COMPONENT(TriggerChangeMaterial, Component)

public:
    Asset<Material> onMaterial, offMaterial;
    void SetState(int state);
};

}
