#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Passes pointer events of its object on to the objects above it that also have this component.
class BubleUp : public Component {
    COMPONENT(BubleUp, Component)

public:
    static inline Ref<BubleUp> current;    // the component at which the event began
    bool eat = false;                      // true: doesn't pass events on

    void onBubbleEvent(Name event, const Value& argument = {});

private:
    void forward(Name event, const Value& argument = {});
    void hover(bool over);
    void press(bool down);
    void select(bool on);
    void click();
    void doubleClick();
    void drag(Vector3) {}    // drags aren't passed on
};

}
