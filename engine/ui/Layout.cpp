#include "engine/ui/Layout.h"

#include "engine/ui/Control.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Zoom.h"

#include <utility>

namespace tess {

namespace {

bool isBusy = false;

float heightForFingers(const Widget& widget, float height) {
    if (!Zoom::forFingers) return height;
    const Ref<Control> control = widget.get<Control>();
    return control && control->takesFingers() ? std::max(height, Zoom::leastControl) : height;
}

struct Busy {
    const bool before = std::exchange(isBusy, true);
    ~Busy() { isBusy = before; }
};

}

std::vector<Ref<Widget>>& Layout::queue() {
    static std::vector<Ref<Widget>> queue;
    return queue;
}

// Marks the way up to a widget whose own size can't change by this.
void Layout::contentsChanged(Widget& widget) {
    widget.laidOut_ = false;
    if (!widget.owner() || !widget.object().scene()) return;
    for (Ref<Widget> next = widget; next && !next->marked_;) {
        next->marked_ = true;
        next->laidOut_ = false;
        Ref<Widget> above = next->followsWidth_ || next->followsHeight_ ? next->above() : nullptr;
        if (!above) queue().push_back(next);
        next = above;
    }
}

void Layout::placeChanged(Widget& widget) {
    widget.laidOut_ = false;
    if (!widget.owner() || !widget.object().scene()) return;
    Ref<Widget> above = widget.above();
    contentsChanged(above ? *above : widget);
}

void Layout::settle() {
    if (isBusy) return;
    Busy busy;
    while (!queue().empty()) {
        for (const Ref<Widget>& widget : std::exchange(queue(), {})) {
            if (!widget || !widget->marked_) continue;
            if (widget->above())
                layOut(*widget, widget->size_);
            else
                layOutAlone(*widget);
        }
    }
}

// While something above it is laid out, that has no size yet, so the widget has all the room that it wants.
void Layout::layOutAlone(Widget& widget) {
    Ref<Widget> above = widget.above();
    const Vector2 around = !above ? Vector2(0) : isBusy ? above->size_ : above->size();
    const Vector2 room = above && !isBusy ? around : Vector2(anyLength);
    Busy busy;
    Wanted size = wanted(widget, around, room);
    layOut(widget, {size.width.value_or(around.x), size.height.value_or(around.y)});
}

Widget::Wanted Layout::wanted(const Widget& widget, Vector2 around, Vector2 room) {
    const Widget::Given& given = widget.given_;
    Wanted size;
    if (given.width.given) size.width = room.x = given.width.of(around.x);
    if (given.height.given) size.height = room.y = heightForFingers(widget, given.height.of(around.y));
    if (size.width && size.height) return size;

    Wanted contents;
    if (Ref<Grid> grid = widget.get<Grid>(); grid && grid->isEnabled()) {
        contents = grid->wanted(room);
    } else {
        // A plain frame is as large as the text on its object.
        for (Component* part : widget.object().components()) {
            auto* other = part->type().isA(Widget::staticType()) ? static_cast<Widget*>(part) : nullptr;
            if (other) contents = other->contents(room);
            if (contents.width || contents.height) break;
        }
    }
    if (!size.width) {
        size.width = contents.width;
        size.yields = contents.yields;
        size.least = contents.least;
    }
    if (!size.height) size.height = contents.height;
    return size;
}

void Layout::layOut(Widget& widget, Vector2 size) {
    bool below = size != widget.size_ || widget.marked_;
    for (Component* part : widget.object().components()) {    // all widgets of an object have the same rectangle
        auto* same = part->type().isA(Widget::staticType()) ? static_cast<Widget*>(part) : nullptr;
        if (!same) continue;
        if (size != same->size_) {
            same->size_ = size;
            same->repaint();
        }
        same->laidOut_ = true;
        same->marked_ = false;
    }
    if (!below) return;
    if (Ref<Grid> grid = widget.get<Grid>(); grid && grid->isEnabled()) grid->layOut(widget);
    layOutBelow(widget.object(), widget.rectNow());
}

// An object without a widget passes the rectangle on to its children.
void Layout::layOutBelow(Object& object, const Rect& around) {
    Ref<Grid> grid = object.get<Grid>();
    for (size_t i = 0; i < object.children().size(); ++i) {
        Object& child = object.child(i);
        if (!child.isSwitchedOn() || (grid && grid->takes(child))) continue;
        if (Ref<Widget> widget = child.get<Widget>()) {
            placeIn(*widget, around);
            continue;
        }
        const Transform& pose = child.transform();
        Vector2 scale(pose.localScale()), corner = (Vector2(around.x, around.y) - Vector2(pose.localPosition())) / scale;
        layOutBelow(child, {corner.x, corner.y, around.width / scale.x, around.height / scale.y});
    }
}

void Layout::placeIn(Widget& widget, const Rect& parent) {
    const Widget::Given& given = widget.given_;
    const Rect around = given.target ? widget.rectOf(*given.target) : parent;
    const Vector2 whole(around.width, around.height);
    const Vector2 room =
        whole - Vector2(given.left.of(whole.x) + given.right.of(whole.x), given.top.of(whole.y) + given.bottom.of(whole.y));
    Wanted size = wanted(widget, whole, room);
    const bool mayGetSize = widget.isEmpty();    // once it shows something
    widget.followsWidth_ = (size.width || mayGetSize) && !given.width.given && !(given.left.given && given.right.given);
    widget.followsHeight_ = (size.height || mayGetSize) && !given.height.given && !(given.top.given && given.bottom.given);
    if (!given.width.given && !widget.followsWidth_) size.width.reset();
    if (!given.height.given && !widget.followsHeight_) size.height.reset();
    if (size.yields && size.width) size.width = std::min(*size.width, std::max(0.f, room.x));

    const Vector2 now = Vector2(widget.transform().localPosition()), pivot = widget.pivot();
    Span x =
        placeBetween({around.x, whole.x}, given.left, given.right, size.width, now.x - pivot.x * size.width.value_or(0));
    // Downwards, so that a widget with a height keeps to the upper margin.
    Span y = placeBetween({-around.y - whole.y, whole.y}, given.top, given.bottom, size.height,
                          -now.y - (1 - pivot.y) * size.height.value_or(0));
    const Vector2 place(x.low + pivot.x * x.length, -y.low - (1 - pivot.y) * y.length);

    // A widget that code has moved since, a scrolled list for instance, stays moved.
    const bool first = !widget.wasPlaced_;
    Vector2 target = now;
    if (given.left.given || given.right.given || !size.width)
        target.x = first ? place.x : now.x + place.x - widget.placed_.x;
    if (given.top.given || given.bottom.given || !size.height)
        target.y = first ? place.y : now.y + place.y - widget.placed_.y;
    widget.placed_ = place;
    widget.wasPlaced_ = true;
    moveTo(widget.object(), target);
    layOut(widget, {x.length, y.length});
}

void Layout::moveTo(Object& object, Vector2 position) {
    Transform& pose = object.transform();
    pose.setLocalPosition({position, pose.localPosition().z});
}

}
