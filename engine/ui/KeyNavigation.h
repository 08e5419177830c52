#pragma once

#include "engine/input/Key.h"
#include "engine/scene/Object.h"

namespace tess {

// Arrow keys select the neighbour in their direction among those that have this component, too; Return and the space bar
// click. It starts when its object is selected.
class KeyNavigation : public Component {
    COMPONENT(KeyNavigation, Component)

public:
    Ref<Object> up, down, left, right;    // instead of the nearest one

private:
    void takeKey(Key key);
    Ref<Object> neighbour(Vector2 direction) const;
};

}
