#pragma once

#include "engine/graphics/Material.h"
#include "engine/scene/Component.h"

namespace tess {

// Components that show a trigger's state. They stand on the trigger's object or below it.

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
