#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace tess {

// The page on which the player moves the touch buttons of a battle. Its objects are named like those of the battle screen.
class ControlsMenu : public Component {
    COMPONENT(ControlsMenu, Component)

public:
    List<Ref<Object>> dragControls;    // in the same order as on the battle screen

protected:
    void enabled() override;
    void disabled() override;

private:
    Routine place();
    bool isPlaced_ = false;
    bool isMirrored_ = false;    // for left-handed players
};

// A button that follows the finger. It can't leave its parent object.
class DragControl : public Component {
    COMPONENT(DragControl, Component)

private:
    void drag(Vector3 pixels);
};

}
