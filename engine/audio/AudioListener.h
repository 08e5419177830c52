#pragma once

#include "engine/scene/Component.h"

namespace tess {

// The ears of the player. The last live listener counts; without one, all sounds are equally loud on both sides.
class AudioListener : public Component {
    COMPONENT(AudioListener, Component)

public:
    static Ref<AudioListener> current();

protected:
    void enabled() override;
    void disabled() override;
};

}
