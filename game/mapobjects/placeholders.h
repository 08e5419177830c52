#pragma once

#include "engine/graphics/Camera.h"

// Components without behaviour. Objects of a scene carry them as names.
namespace tess {

class EmptyScript : public Component {
    COMPONENT(EmptyScript, Component)
};

class PlaceholderScript : public Component {
    COMPONENT(PlaceholderScript, Component)
};

class Fireworks : public Component {
    COMPONENT(Fireworks, Component)
};

class TestCharacterScript : public Component {
    COMPONENT(TestCharacterScript, Component)

public:
    Ref<Camera> testCamera;
};

}
