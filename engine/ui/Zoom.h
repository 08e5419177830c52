#pragma once

#include "engine/scene/Component.h"

namespace tess {

// On devices with fingers only, widgets below its object get larger units, so that they can be read and pressed,
// and has fewer of them. Within another zoom it changes nothing.
class Zoom : public Component {
    COMPONENT(Zoom, Component)

public:
    static inline bool forFingers = false;
    static constexpr float leastControl = 40;    // units that a finger needs, upwards

    static constexpr float leastWidth = 711;    // units that pages are made for

    float factor = 1.5f;    // less where the screen is too narrow for that

    static float at(const Object& object);    // how large the units are there

protected:
    void created() override;
};

}
