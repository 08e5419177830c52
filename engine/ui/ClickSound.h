#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"

namespace tess {

enum class SoundTrigger : uint8_t { click, hover, press, release };
inline EnumNames enumNames(SoundTrigger) { return {{"click", 0}, {"hover", 1}, {"press", 2}, {"release", 3}}; }

class ClickSound : public Component {
    COMPONENT(ClickSound, Component)

public:
    Asset<AudioClip> clip;
    SoundTrigger trigger = SoundTrigger::click;
    float volume = 1;

    void play();

private:
    void hear(SoundTrigger what) {
        if (what == trigger && isEnabled()) play();
    }
    void click() { hear(SoundTrigger::click); }
    void hover(bool on) {
        if (on) hear(SoundTrigger::hover);
    }
    void press(bool down) { hear(down ? SoundTrigger::press : SoundTrigger::release); }
};

}
