#pragma once

#include "engine/ui/Widget.h"
#include "engine/ui/arrange.h"

namespace tess {

// Gives widgets their sizes and places: widths come from above, heights from what is inside. A change marks what it may
// move, and all of that is laid out at once: before drawing, or earlier when somebody asks for a size.
class Layout {
public:
    static void settle();

    static void contentsChanged(Widget& widget);
    static void placeChanged(Widget& widget);
    static void layOutAlone(Widget& widget);    // one that is not shown, so that nothing above it lays it out

private:
    friend class Grid;
    using Wanted = Widget::Wanted;
    // The size that a widget takes of `around`, with `room` for its contents. Open lengths take all that is left.
    static Wanted wanted(const Widget& widget, Vector2 around, Vector2 room);
    static void layOut(Widget& widget, Vector2 size);
    static void layOutBelow(Object& object, const Rect& around);
    static void placeIn(Widget& widget, const Rect& parent);
    static void moveTo(Object& object, Vector2 position);
    static std::vector<Ref<Widget>>& queue();
};

}
