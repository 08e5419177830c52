#pragma once

#include "engine/scene/Component.h"

namespace tess {

class AudioClip;
enum class PointerMoment : uint8_t { click, hover, press, release };
inline EnumNames enumNames(PointerMoment) { return {{"click", 0}, {"hover", 1}, {"press", 2}, {"release", 3}}; }

class ClickSound : public Component {
    COMPONENT(ClickSound, Component)

public:
    Asset<AudioClip> clip;
    PointerMoment trigger = PointerMoment::click;
    float volume = 1;

    void play();

private:
    void hear(PointerMoment what) {
        if (what == trigger && isEnabled()) play();
    }
    void click() { hear(PointerMoment::click); }
    void hover(bool on) {
        if (on) hear(PointerMoment::hover);
    }
    void press(bool down) { hear(down ? PointerMoment::press : PointerMoment::release); }
};

}
