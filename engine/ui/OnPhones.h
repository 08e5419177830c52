#pragma once

#include "engine/ui/Widget.h"

namespace tess {

// Changes a widget on devices without mouse and keyboard.
class OnPhones : public Component {
    COMPONENT(OnPhones, Component)

public:
    bool away = false;       // there is no room for it
    bool only = false;       // it stands in for something larger, and is nowhere else
    Length width, height;    // instead of its own, each for itself
    Length left, right, top, bottom;
    int columns = -1;      // of its grid
    float textSize = 0;    // of its text, if that isn't to keep its own

protected:
    void created() override;
};

}
