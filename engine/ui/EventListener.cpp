#include "engine/ui/EventListener.h"

namespace tess {

void EventListener::describe(Describe<EventListener>& listener) {
    using This = EventListener;
    listener.method("OnClick", &This::tell<&This::onClick>)
        .method("OnDoubleClick", &This::tell<&This::onDoubleClick>)
        .method("OnDragStart", &This::tell<&This::onDragStart>)
        .method("OnDragEnd", &This::tell<&This::onDragEnd>)
        .method("OnHover", &This::tell<&This::onHover, bool>)
        .method("OnPress", &This::tell<&This::onPress, bool>)
        .method("OnSelect", &This::tell<&This::onSelect, bool>)
        .method("OnTooltip", &This::tell<&This::onTooltip, bool>)
        .method("OnDrag", &This::tell<&This::onDrag, Vector3>)
        .method("OnScroll", &This::tell<&This::onScroll, float>);
}

EventListener& EventListener::of(Object& object) {
    if (Ref<EventListener> listener = object.get<EventListener>()) return *listener;
    return object.add<EventListener>();
}

}
