#include "engine/ui/Grid.h"

#include "engine/ui/Layout.h"
#include "engine/ui/bounds.h"

namespace tess {

void Grid::describe(Describe<Grid>& grid) {
    grid.property("columns", &Grid::columns, &Grid::setColumns)
        .property("cell", &Grid::cell, &Grid::setCell)
        .property("even", &Grid::even, &Grid::setEven)
        .property("gap", &Grid::gap, &Grid::setGap)
        .property("padding", &Grid::padding, &Grid::setPadding)
        .property("align", &Grid::align, &Grid::setAlign)
        .property("alignY", &Grid::alignY, &Grid::setAlignY)
        .property("sorted", &Grid::sorted, &Grid::setSorted)
        .method("layoutNow", &Grid::layoutNow);
}

bool Grid::takes(const Object& child) const {
    if (!isEnabled() || !child.isSwitchedOn() || child.markedForRemoval()) return false;
    Ref<Widget> widget = child.get<Widget>();
    if (!widget) return true;
    const Widget::Given& given = widget->given_;
    return !widget->hasMargins() && (!widget->isEmpty() || given.width.given || given.height.given);
}

std::vector<Ref<Object>> Grid::items() const {
    std::vector<Ref<Object>> items;
    if (isStandIn(*this)) return items;
    for (Object* child : object().children()) {
        if (takes(*child)) items.push_back(*child);
    }
    if (sorted_) {
        std::sort(items.begin(), items.end(), [](const Ref<Object>& a, const Ref<Object>& b) {
            return a->name() != b->name() ? a->name() < b->name() : a->siblingIndex() < b->siblingIndex();
        });
    }
    return items;
}

// Its own rectangle, which reaches from the object's place to the right and down when no other widget is there.
Widget& Grid::area() {
    if (Ref<Widget> widget = get<Widget>()) return *widget;
    Widget& widget = object().add<Widget>();
    widget.setPivot({0, 1});
    return widget;
}

void Grid::layoutSoon() {
    if (!owner() || !object().scene()) return;
    Layout::contentsChanged(area());
    area().orderChanged();    // children may have changed places
}

void Grid::layoutNow() {
    if (isStandIn(*this)) return;
    layoutSoon();
    Layout::settle();
}

GridLayout Grid::arrangeIn(Vector2 room, const std::vector<Ref<Object>>& objects) const {
    std::vector<GridItem> items;
    const Vector2 free = room - rules_.padding.size();
    for (const Ref<Object>& object : objects) {
        GridItem& item = items.emplace_back();
        Ref<Widget> widget = object->get<Widget>();
        if (!widget) {
            item.size = Vector2(bounds(*object).size);
            continue;
        }
        Widget::Wanted wanted = Layout::wanted(*widget, free, {anyLength, anyLength});
        item.size = {wanted.width.value_or(0), wanted.height.value_or(0)};
        item.yields = wanted.yields;
        item.least = wanted.least;
        item.fillsWidth = !wanted.width || (wanted.yields && (rules_.columns != 1 || rules_.align == Align::left));
        // Frames side by side are of one height.
        item.fillsHeight = !wanted.height || (widget->frame() && !widget->given_.height.given);
        item.share = widget->given_.grow;
    }
    return arrange(rules_, items, room, [&](size_t item, float width) {
        Ref<Widget> widget = objects[item]->get<Widget>();
        return widget ? Layout::wanted(*widget, free, {width, anyLength}).height.value_or(0) : items[item].size.y;
    });
}

Widget::Wanted Grid::wanted(Vector2 room) const {
    std::vector<Ref<Object>> objects = items();
    GridLayout layout = arrangeIn(Vector2(anyLength), objects);
    if (layout.size.x > room.x) layout = arrangeIn({room.x, anyLength}, objects);
    return {layout.size.x, layout.size.y, rules_.cell.x == 0, layout.least};
}

void Grid::layOut(Widget& area) {
    std::vector<Ref<Object>> objects = items();
    const Rect around = area.rectNow();
    const GridLayout layout = arrangeIn({around.width, around.height}, objects);
    for (size_t i = 0; i < objects.size(); ++i) {
        const Rect& place = layout.places[i];
        const Vector2 corner(around.x + place.x, around.y + around.height - place.y - place.height);    // the lower left one
        Ref<Widget> widget = objects[i]->get<Widget>();
        if (!widget) {
            Layout::moveTo(*objects[i], corner - Vector2(bounds(*objects[i]).min()));
            continue;
        }
        const Vector2 size(place.width, place.height);
        const bool fillsColumn =
            rules_.columns == 1 && rules_.align == Align::left;    // others are as wide as their contents
        widget->followsWidth_ = !widget->given_.width.given && (!fillsColumn || area.followsWidth_);
        widget->followsHeight_ = !widget->given_.height.given;
        Layout::moveTo(*objects[i], corner + widget->pivot() * size);
        Layout::layOut(*widget, size);
    }
}

}
