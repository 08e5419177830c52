/*
 * Gathers the items of one frame, lays them out and draws them from behind to the front. `begin`
 * compares the pointer with the targets that the last `end` left, because the items of the new
 * frame don't exist yet when their clicks are asked for. In between, handlers add items and open
 * containers on a stack; a container's `next` tells where the following item goes. Closing a Row
 * or Scroll moves its items afterwards, so places are final only in `end`, which also records the
 * new targets.
 */
#include "engine/gui/Pass.h"

#include "engine/graphics/Screen.h"

#include <algorithm>

namespace tess::gui {

Pass& Pass::current() {
    // Never destroyed, so its fonts and textures aren't released among the static objects at exit.
    static Pass& pass = *new Pass;
    return pass;
}

void Pass::begin() {
    followPointer();
    items_.clear();
    handlers_ = 0;
}

void Pass::beginHandler() {
    scale = {1, 1};
    depth = 0;
    color = {};
    font = defaultFont();
    nextName = {};
    containers_.clear();    // a handler that failed may have left some open
    controls_ = 0;
    ++handlers_;
}

void Pass::followPointer() {
    const input::Pointer& pointer = input::pointer();
    pointerMotion_ = pointer.position - pointer_;
    pointer_ = pointer.position;
    hot_ = hotScroll_ = 0;
    // Targets run from behind to the front, so the last match wins. A button and the list behind
    // it can both be found, each in its own variable.
    for (const Target& target : targets_) {
        if (!target.pixels.contains(pointer_)) continue;
        hot_ = target.id;
        if (target.scrolls) hotScroll_ = target.id;
    }
    if (pointer.pressed) {
        pressed_ = hot_;
        pressedScroll_ = hotScroll_;
        pressedAt_ = pointer_;
    } else if (!pointer.held && !pointer.released) {
        pressed_ = pressedScroll_ = 0;
    }
    // Dragging a list cancels the press of the button below the finger.
    constexpr float dragThreshold = 10;
    // `pressedScroll_` stays, so the list goes on following the finger, and the button stays
    // cancelled even if the finger comes back.
    if (pressedScroll_ && glm::distance(pointer_, pressedAt_) > dragThreshold) pressed_ = 0;
}

bool Pass::isClicked(const Item& item) const { return item.id == pressed_ && item.id == hot_ && input::pointer().released; }

Item& Pass::add(Item::Kind kind, const Rect& place, std::string_view text) {
    Item& item = items_.emplace_back(
        Item{.kind = kind, .place = place, .scale = scale, .depth = depth, .color = color, .font = font});
    item.text = text;
    item.name = std::exchange(nextName, {});
    // Without a name the number is made of the handler and a count: the third control of the
    // second handler is 2 << 32 | 3. It changes when controls before it come or go; a name's
    // number doesn't.
    if (kind == Item::Kind::button || kind == Item::Kind::toggle || kind == Item::Kind::field || kind == Item::Kind::scroll)
        item.id = item.name.empty() ? handlers_ << 32 | ++controls_ : ~uint64_t(item.name.id());
    return item;
}

Item& Pass::add(Item::Kind kind, std::string_view text, Width width) {
    if (containers_.empty()) throw std::logic_error("a control without a place needs a gui::Area around it");
    Container& around = containers_.back();
    const bool inRow = around.kind == Container::Kind::row;
    // Labels wrap at the width of their container, but not in a row.
    Vector2 size = naturalSize(kind, text, inRow ? unlimited : around.place.width);
    Item* item;
    if (inRow) {
        item = &add(kind, {around.next, around.place.y, size.x, size.y}, text);
        // Only noted here; `closeRow` hands out the room once all widths are known.
        item->stretched = width == Width::stretched;
        around.rowHeight = std::max(around.rowHeight, size.y);
        around.next += size.x + gap;
    } else {
        float fullWidth = kind == Item::Kind::label || width == Width::stretched ? around.place.width : size.x;
        item = &add(kind, {around.place.x, around.next, fullWidth, size.y}, text);
        item->wraps = kind == Item::Kind::label;
        // Labels follow each other without a gap, as lines of text.
        around.next += size.y + (kind == Item::Kind::label ? 0 : gap);
    }
    return *item;
}

Vector2 Pass::naturalSize(Item::Kind kind, std::string_view text, float room) {
    TextFormat format{.font = font, .size = textSize, .markup = false};
    switch (kind) {
    case Item::Kind::label: {
        // Forgetting all sizes now and then bounds the memory; they are simply measured again.
        if (sizes_.size() > 20000) sizes_.clear();
        size_t key = std::hash<std::string_view>()(text) ^ std::hash<float>()(room) ^ std::hash<const void*>()(font.key());
        auto [known, isNew] = sizes_.try_emplace(key);
        if (isNew) known->second = measure(text, format, room);
        return known->second;
    }
    case Item::Kind::toggle: return {controlHeight * 1.4f + padding + measure(text, format).x, controlHeight};
    case Item::Kind::field: return {200, controlHeight};
    default: return {measure(text, format).x + padding * 2, controlHeight};
    }
}

Rect Pass::room() const {
    if (containers_.empty()) throw std::logic_error("gui::Row and gui::Scroll need a gui::Area around them");
    const Container& around = containers_.back();
    if (around.kind == Container::Kind::row) throw std::logic_error("a gui::Row holds only controls");
    Rect room = around.place;
    // The height must shrink before y moves: y 10, height 380 and next 50 leave 340.
    room.height -= around.next - room.y;
    room.y = around.next;
    return room;
}

void Pass::open(Container::Kind kind, const Rect& place, Vector2* position) {
    Container container{kind, place, kind == Container::Kind::row ? place.x : place.y, items_.size(), 0, position};
    if (kind == Container::Kind::scroll) {
        add(Item::Kind::scroll, place);
        // The scroll's own item stands just before its contents, where `closeScroll` finds it. At
        // equal depth it is also behind them.
        ++container.firstItem;
        container.place.width -= gap * 2;    // for the bar
    }
    containers_.push_back(container);
}

void Pass::close() {
    if (containers_.empty()) return;
    Container closed = containers_.back();
    containers_.pop_back();
    if (closed.kind == Container::Kind::row) closeRow(closed);
    if (closed.kind == Container::Kind::scroll) closeScroll(closed);
}

void Pass::closeRow(Container& row) {
    auto first = items_.begin() + ptrdiff_t(row.firstItem);
    auto stretched = std::count_if(first, items_.end(), [](const Item& item) { return item.stretched; });
    // The gap after the last item doesn't count. Widths of 100 and 80 in a row of 300 leave 300 -
    // 186 = 114, so two stretched items get 57 each.
    float left = row.place.x + row.place.width - (row.next - gap);
    float share = stretched > 0 ? std::max(left, 0.0f) / float(stretched) : 0;
    float moved = 0;
    for (auto item = first; item != items_.end(); ++item) {
        // Each item moves by the shares that those before it got.
        item->place.x += moved;
        item->place.height = row.rowHeight;
        if (!item->stretched) continue;
        item->place.width += share;
        moved += share;
    }
    if (!containers_.empty()) containers_.back().next += row.rowHeight + gap;
}

void Pass::closeScroll(Container& scroll) {
    const Item& view = items_[scroll.firstItem - 1];
    const Rect area = view.place;
    Vector2& position = *scroll.position;
    if (view.id == hotScroll_) position.y -= input::wheel() * controlHeight * 2;
    // Pointer places count upwards from the bottom, so moving up raises the position and the
    // contents follow the finger.
    if (view.id == pressedScroll_ && input::pointer().held) position.y += pointerMotion_.y / view.scale.y;
    float contentHeight = scroll.next - area.y;
    // Contents of 500 in an area of 200 allow 0 to 300. The caller's variable gets the limited
    // value, and short contents always return to 0.
    position.y = std::clamp(position.y, 0.0f, std::max(contentHeight - area.height, 0.0f));

    auto first = items_.begin() + ptrdiff_t(scroll.firstItem);
    for (auto item = first; item != items_.end(); ++item) {
        item->place.y -= position.y;
        item->clip = area;
    }
    auto isOutside = [&](const Item& item) {
        return item.place.y > area.y + area.height || item.place.y + item.place.height < area.y;
    };
    // What lies wholly outside is neither drawn nor becomes a target.
    items_.erase(std::remove_if(first, items_.end(), isOutside), items_.end());
    if (contentHeight > area.height) {
        // With 200 of 500 visible the bar is 80 high, and at position 300 it runs from 120 to 200,
        // the end of the area. It is added last, so it doesn't scroll along.
        float part = area.height / contentHeight;
        add(Item::Kind::bar, {area.x + area.width - gap, area.y + position.y * part, gap, area.height * part}).color = {};
    }
    if (!containers_.empty()) containers_.back().next = area.y + area.height + gap;
}

std::optional<Rect> Pass::placeOf(Name name) const {
    for (const Target& target : targets_) {
        if (target.name == name) return target.pixels;
    }
    return {};
}

bool Pass::covers(Vector2 pixels) const {
    return std::any_of(targets_.begin(), targets_.end(),
                       [&](const Target& target) { return target.pixels.contains(pixels); });
}

Rect Pass::toPixels(const Rect& place, Vector2 scale) const {
    // The edges are rounded, not the sizes, so neighbours still meet: 0 to 10.4 and 10.4 to 20.8
    // become 0 to 10 and 10 to 21.
    float left = std::round(place.x * scale.x), right = std::round((place.x + place.width) * scale.x);
    float top = std::round(place.y * scale.y), bottom = std::round((place.y + place.height) * scale.y);
    return {left, float(screen().height()) - bottom, right - left, bottom - top};
}

void Pass::endTyping() {
    auto isField = [&](const Item& item) { return item.id == typing; };
    // A field that was scrolled out of sight is no longer among the items either, so its typing
    // ends, too.
    if (typing == 0 || std::any_of(items_.begin(), items_.end(), isField)) return;
    if (keyboard->open()) input::closeKeyboard();
    typing = 0;
}

const Batch& Pass::end() {
    containers_.clear();
    endTyping();
    std::vector<const Item*> fromBehind;
    for (const Item& item : items_) fromBehind.push_back(&item);
    // Larger depths come first. Equal ones keep the order in which they were added, which their
    // addresses in the vector tell.
    std::sort(fromBehind.begin(), fromBehind.end(),
              [](const Item* a, const Item* b) { return a->depth != b->depth ? a->depth > b->depth : a < b; });
    targets_.clear();
    batch_.clear();
    for (const Item* item : fromBehind) {
        draw(*item);
        // Recorded in the order of drawing, which `followPointer` relies on to find the front one.
        if (item->id)
            targets_.push_back({toPixels(item->place, item->scale), item->id, item->name, item->kind == Item::Kind::scroll});
    }
    return batch_;
}

}
