#pragma once

#include "engine/input/Key.h"
#include "engine/scene/Object.h"

namespace tess {

// Arrow keys select the neighbour in their direction among those that have this component, too; Return and the space bar
// click. While nothing is selected, an arrow selects the one at the top left.
class KeyNavigation : public Component {
    COMPONENT(KeyNavigation, Component)

public:
    Ref<Object> up, down, left, right;    // instead of the nearest one

    static void begin();

private:
    void takeKey(Key key);
    void selected(bool on);
    void mark();
    bool canBeReached() const;
    Ref<KeyNavigation> neighbour(Vector2 direction) const;
};

}
