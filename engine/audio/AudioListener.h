#pragma once

#include "engine/scene/Component.h"

namespace tess {

// The ears. The last live one counts; without any, everything sounds evenly all around.
class AudioListener : public Component {
    COMPONENT(AudioListener, Component)

public:
    static Ref<AudioListener> current();

protected:
    void enabled() override;
    void disabled() override;
};

}
