/*
 * Scrolls by moving the object and the clip offset of its panel against each other. Drags, the
 * wheel, the bars and the coasting after a drag all move it through moveBy(), which also brings
 * the bars up to date; only a SpringPanel moves it by itself, so lateUpdate() refreshes the bars
 * while one runs. Every limit comes from ends(), which compares the region of the panel with the
 * contents. lateUpdate() picks one state a frame: dragged, pulled by a spring, coasting, or at
 * rest and watching for a redrawn panel.
 */
#include "engine/ui/ScrollView.h"

#include "engine/ui/Panel.h"
#include "engine/ui/ScrollBar.h"
#include "engine/ui/SpringPanel.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/Zoom.h"
#include "engine/ui/bounds.h"

namespace tess {

namespace {

constexpr float slowing = 4;    // of the speed after a drag, a second
constexpr float leastSpeed = 10;

}

void ScrollView::describe(Describe<ScrollView>& view) {
    view.field("movesX", &ScrollView::movesX)
        .field("movesY", &ScrollView::movesY)
        .field("wheelUnits", &ScrollView::wheelUnits)
        .field("barX", &ScrollView::barX)
        .field("barY", &ScrollView::barY)
        .field("onDragFinished", &ScrollView::onDragFinished)
        .method("OnDragStart", &ScrollView::beginDrag)
        .method("OnDrag", &ScrollView::drag)
        .method("OnDragEnd", &ScrollView::endDrag)
        .method("OnScroll", &ScrollView::wheel)
        .method("takeBar", &ScrollView::takeBar)
        .method("reset", &ScrollView::reset);
}

ScrollView& ScrollView::standIn() {
    ScrollView& view = standInOf<ScrollView>();
    view.onDragFinished.clear();
    return view;
}

Ref<Panel> ScrollView::panel() const { return get<Panel>(); }

void ScrollView::created() {
    if (!panel()) object().add<Panel>();
    panel()->setClips(true);
    for (const Ref<ScrollBar>& bar : {barX, barY}) bar->onChange.addOnce(Delegate(*this, "takeBar"));
}

void ScrollView::start() { showBars(); }

void ScrollView::setContents(Rect area) { area_ = area; }

Rect ScrollView::contents() const {
    // The width alone decides: an area without one counts as not given.
    if (area_.width > 0) return area_;
    std::optional<Bounds> all;
    for (const Object* child : object().children()) {
        if (!child->isSwitchedOn() || child->markedForRemoval()) continue;
        Rect rect;
        if (Ref<Widget> widget = child->get<Widget>()) {
            // A widget counts with its own rectangle, whatever its children cover; other children
            // count with their bounds.
            rect = Placement::of(child->transform()).boxOf(widget->rect());
        } else {
            Bounds bounds = tess::bounds(*child, object());
            rect = {bounds.min().x, bounds.min().y, bounds.size.x, bounds.size.y};
        }
        Bounds bounds = Bounds::between({rect.x, rect.y, 0}, {rect.x + rect.width, rect.y + rect.height, 0});
        all = all ? Bounds::between(glm::min(all->min(), bounds.min()), glm::max(all->max(), bounds.max())) : bounds;
    }
    return all ? Rect{all->min().x, all->min().y, all->size.x, all->size.y} : Rect();
}

// Moving

void ScrollView::moveBy(Vector2 units) {
    if (isStandIn(*this) || !panel() || units == Vector2(0)) return;    // without one it has never been shown
    transform().setLocalPosition(transform().localPosition() + Vector3(units, 0));
    panel()->setClipOffset(panel()->clipOffset() - units);
    // Last, since the bars are worked out from the new clip offset.
    showBars();
}

// Contents 300 high in a region of 100 have a length of 200; start is 0 with their tops level and
// 50 once they have moved up by 50.
ScrollView::Ends ScrollView::ends() const {
    const Rect seen = panel()->finalRegion(), all = contents();
    // Downwards for y, since lists start at the top.
    return {{seen.x - all.x, all.y + all.height - seen.y - seen.height}, {all.width - seen.width, all.height - seen.height}};
}

Vector2 ScrollView::overreach() const {
    const Ends ends = this->ends();
    // With a length of 200, a start of 230 gives 30 and one of -20 gives -20; between the ends it
    // is 0. Contents shorter than the region have their length raised to 0, so they are held at
    // the start.
    const Vector2 back = ends.start - glm::clamp(ends.start, Vector2(0), glm::max(ends.length, Vector2(0)));
    return {movesX ? back.x : 0, movesY ? -back.y : 0};
}

Vector2 ScrollView::place() const {
    if (isStandIn(*this)) return Vector2(0);
    const Ends ends = this->ends();
    return {ends.length.x > 0 ? clamp01(ends.start.x / ends.length.x) : 0,
            ends.length.y > 0 ? clamp01(ends.start.y / ends.length.y) : 0};
}

void ScrollView::setPlace(Vector2 place) {
    if (isStandIn(*this)) return;
    const Ends ends = this->ends();
    const Vector2 way = ends.start - place * glm::max(ends.length, Vector2(0));
    // A spring left running would pull the panel on to its old target.
    SpringPanel::stop(object());
    speed_ = Vector2(0);
    moveBy({movesX ? way.x : 0, movesY ? -way.y : 0});
}

void ScrollView::restrict(bool atOnce) {
    if (isStandIn(*this)) return;
    const Vector2 way = overreach();
    if (atOnce)
        moveBy(way);
    else if (way != Vector2(0))
        SpringPanel::begin(object(), transform().localPosition() + Vector3(way, 0), 13);
}

void ScrollView::beginDrag() {
    SpringPanel::stop(object());
    isDragged_ = true;
    dragged_ = speed_ = Vector2(0);
}

void ScrollView::drag(Vector3 pixels) {
    Vector2 way = Vector2(pixels) / (pixelsPerUnit() * Zoom::at(object()));
    way = {movesX ? way.x : 0, movesY ? way.y : 0};
    const Vector2 over = overreach();
    // Opposite signs mean that the drag leads farther out: with 20 to go back, a way of -10
    // becomes -4.
    if (over.x * way.x < 0) way.x *= 0.4f;    // beyond an end it follows unwillingly
    if (over.y * way.y < 0) way.y *= 0.4f;
    dragged_ += way;
    moveBy(way);
}

void ScrollView::endDrag() {
    // The speed stays, and lateUpdate() coasts on with it.
    isDragged_ = false;
    onDragFinished.run(*this);
}

void ScrollView::wheel(float notches) {
    SpringPanel::stop(object());
    speed_ = Vector2(0);
    // Positive notches lead towards the start of a list; with movesY set the wheel never moves it
    // sideways.
    moveBy(movesY ? Vector2(0, -notches * wheelUnits) : Vector2(notches * wheelUnits, 0));
    restrict();
}

void ScrollView::lateUpdate() {
    const float time = frameTime();
    if (isDragged_) {
        // Half the old speed and half that of this frame, which evens out jerky input: from rest,
        // 10 units in 0.02 seconds give 250. A frame without time would divide by 0.
        if (time > 0) speed_ = glm::mix(speed_, dragged_ / time, 0.5f);
        dragged_ = Vector2(0);
        return;
    }
    Ref<SpringPanel> spring = get<SpringPanel>();
    if (spring && spring->isEnabled()) {
        // Otherwise it would coast on once the spring has ended.
        speed_ = Vector2(0);
        showBars();
    } else if (glm::length(speed_) > leastSpeed) {
        moveBy(speed_ * time);
        // The exponential makes the slowing independent of the frame rate: after a quarter of a
        // second about 37 percent of the speed is left.
        speed_ *= std::exp(-slowing * time);
        // Past an end a spring takes over, and the branch above then clears the speed.
        if (overreach() != Vector2(0)) restrict(false);
    } else if (panel()->changes() != seenChanges_) {
        seenChanges_ = panel()->changes();    // rows came or went
        restrict();
        showBars();
    }
}

// Scroll bars

void ScrollView::showBars() {
    if (!barX && !barY) return;
    // Setting a bar's value runs its handlers, takeBar() among them. Without this flag that would
    // call setPlace(), which stops the spring, clears the speed and comes back here.
    showsBars_ = true;
    const Ends ends = this->ends();
    const Vector2 place = this->place(), seen(panel()->finalRegion().width, panel()->finalRegion().height);
    auto show = [](const Ref<ScrollBar>& bar, float seen, float hidden, float place) {
        if (!bar) return;
        bar->object().setActive(hidden > 0.5f);
        // With 100 seen and 200 hidden the bar takes a third.
        bar->setBarSize(seen / (seen + std::max(hidden, 0.f)));
        bar->setValue(place);
    };
    show(barX, seen.x, ends.length.x, place.x);
    show(barY, seen.y, ends.length.y, place.y);
    showsBars_ = false;
}

void ScrollView::takeBar() {
    // An axis without a bar keeps its present place.
    if (!showsBars_) setPlace({barX ? barX->value() : place().x, barY ? barY->value() : place().y});
}

}
