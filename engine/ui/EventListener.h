#pragma once

#include "engine/scene/Object.h"

#include <functional>

namespace tess {

// Lets code hear the events of one object without a class for it:
//     EventListener::of(row).onClick = [this, id] { open(id); };
class EventListener : public Component {
    COMPONENT(EventListener, Component)

public:
    static EventListener& of(Object& object);    // added when there is none
    bool hearsMoves() const { return onDragStart || onDrag || onDragEnd || onScroll; }

    Value parameter;    // free for the listener
    std::function<void()> onClick, onDoubleClick, onDragStart, onDragEnd;
    std::function<void(bool)> onHover, onPress, onSelect, onTooltip;
    std::function<void(Vector2 pixels)> onDrag;
    std::function<void(float notches)> onScroll;

private:
    template<auto function, class... Arguments>
    void tell(Arguments... arguments) {
        if (auto copy = this->*function) copy(arguments...);    // it may replace itself
    }
};

}
