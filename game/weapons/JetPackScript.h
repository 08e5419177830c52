#pragma once

#include "engine/scene/Component.h"

namespace tess {

// The flames and the noise of a jet pack.
class JetPackScript : public Component {
    COMPONENT(JetPackScript, Component)

public:
    bool playing = false;
    void PlayStop(bool play);
};

}
