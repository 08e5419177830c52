#pragma once

#include "engine/ui/Widget.h"

namespace tess {

// What fingers play with: it is there as soon as one has touched the screen, and shows the walking stick where that is.
class TouchControls : public Component {
    COMPONENT(TouchControls, Component)

public:
    Ref<Object> controls;
    Ref<Widget> lstick, knob;

protected:
    void start() override;
    void update() override;

private:
    static void place(const Ref<Widget>& widget, Vector2 middle, float size);
};

}
