#pragma once

#include "engine/ui/Widget.h"

namespace tess {

// Moves a widget out of the view while the player looks through the slits of a locker's door.
class InLocker : public Component {
    COMPONENT(InLocker, Component)

public:
    Length top, outside;    // the widget's upper margin in a locker and elsewhere

protected:
    void update() override;
};

}
