#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Passes the pointer's events on its object to the nearest ones above that have this component, too.
class BubleUp : public Component {
    COMPONENT(BubleUp, Component)

public:
    static inline Ref<BubleUp> current;    // where the event began
    bool eat = false;                      // keep it

    void onBubbleEvent(Name event, const Value& argument = {});

private:
    void forward(Name event, const Value& argument = {});
    void hover(bool over);
    void press(bool down);
    void select(bool on);
    void click();
    void doubleClick();
    void drag(Vector3) {}    // stays here
};

}
