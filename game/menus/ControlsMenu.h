#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace tess {

// The page on which the player drags the touch buttons of a battle. Its objects have the names of the battle's own.
class ControlsMenu : public Component {
    COMPONENT(ControlsMenu, Component)

public:
    List<Ref<Object>> dragControls;    // in the order of the battle screen's

protected:
    void enabled() override;
    void disabled() override;

private:
    Routine place();
    bool isPlaced_ = false;
    bool isMirrored_ = false;    // for left-handed players
};

// Follows the finger that drags it, within the object above.
class DragControl : public Component {
    COMPONENT(DragControl, Component)

private:
    void drag(Vector3 pixels);
};

}
