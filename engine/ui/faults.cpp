/*
 * Finds layout faults by measuring the shown widgets in the units of their UiRoot and comparing
 * them in drawing order. layoutFaults refreshes the panels, lets shownBelow gather and sort what
 * can be seen, and then checks each entry against those after it. So a pair is compared once, and
 * the fault is charged to the widget behind. Sizes are judged by the whole place of a widget,
 * overlaps by the part that its panels leave visible.
 */
#include "engine/ui/faults.h"

#include "engine/graphics/Texture.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollBar.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/Zoom.h"

#include <algorithm>
#include <span>
#include <tuple>

namespace tess {

namespace {

// All lengths are units of the whole screen, whose middle is 0 0.
constexpr float leastText = 18, leastControl = 60;    // on a phone, whose screen is 600 high
constexpr float touching = 1.5f;                      // two that share less than this only touch

// Holds a plain pointer that doesn't keep the widget alive, so it is for use within one call of
// layoutFaults. The tuple compares its first part first: the depth counts only within a panel, and
// the last part only between equal depths.
struct Shown {
    const Widget* widget;
    Rect place, visible;
    std::tuple<size_t, int, size_t> order;    // of the panel, in the panel, in the hierarchy
};

// Rectangles that lie apart give a size of 0, never a negative one: 0 to 10 and 20 to 30 have low
// 20 and high 10, and -10 becomes 0.
Rect common(const Rect& a, const Rect& b) {
    const Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
    const Vector2 high(std::min(a.x + a.width, b.x + b.width), std::min(a.y + a.height, b.y + b.height));
    return {low.x, low.y, std::max(high.x - low.x, 0.f), std::max(high.y - low.y, 0.f)};
}

bool overlap(const Rect& a, const Rect& b) {
    const Rect both = common(a, b);
    return both.width > touching && both.height > touching;
}

// The inner one may stick out by less than `touching`: of a width of 100, 99 inside is enough as
// it exceeds 98.5, but 98 is not.
bool isWithin(const Rect& inner, const Rect& outer) {
    const Rect both = common(inner, outer);
    return both.width > inner.width - touching && both.height > inner.height - touching;
}

// Needs a UiRoot above the object. A negative scale can swap the two corners, so they are sorted
// before the size is taken from them.
Rect onScreen(const Object& object, const Rect& rect) {
    const Ref<UiRoot> root = object.getInParents<UiRoot>();
    auto corner = [&](float x, float y) {
        return Vector2(root->transform().pointToLocal(object.transform().pointToWorld({x, y, 0})));
    };
    const Vector2 a = corner(rect.x, rect.y), b = corner(rect.x + rect.width, rect.y + rect.height);
    const Vector2 low = glm::min(a, b), high = glm::max(a, b);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// The part of the screen in which the panels around a widget show it; none when one of them is transparent.
Rect windowOf(const Widget& widget, const Rect& screen) {
    // The walk begins at the widget's own object, so a panel on that object counts too. Each
    // clipping panel can only make the window smaller.
    Rect window = screen;
    for (const Object* next = &widget.object(); next; next = next->parent()) {
        const Ref<Panel> panel = next->get<Panel>();
        if (!panel || !panel->isEnabled()) continue;
        // The empty window leaves the widget no visible part, and shownBelow drops it.
        if (panel->alpha() < 0.1f) return {};
        if (panel->clips()) window = common(window, onScreen(*next, panel->finalRegion()));
    }
    return window;
}

bool isFamily(const Widget& a, const Widget& b) { return a.object().isBelow(b.object()) || b.object().isBelow(a.object()); }

// A label gives false here, which is why checkText asks for labels separately.
bool paints(const Widget& widget) {
    if (widget.alpha() < 0.2f) return false;
    if (const auto* sprite = dynamic_cast<const Sprite*>(&widget)) return !sprite->sprite().empty() && sprite->fill() > 0;
    if (const auto* image = dynamic_cast<const Image*>(&widget)) return bool(image->texture());
    return false;
}

bool isFrame(const Widget& widget) {
    const auto* sprite = dynamic_cast<const Sprite*>(&widget);
    return sprite && paints(widget) && sprite->nativeSize() == Vector2(0);
}

// From back to front.
std::vector<Shown> shownBelow(const Object& object, const Rect& screen) {
    std::vector<Shown> shown;
    const std::vector<Panel*>& panels = Panel::fromBackToFront();
    for (const Ref<Widget>& widget : object.getAllBelow<Widget>()) {
        // Without a panel there is no place in the drawing order, and the panel is dereferenced
        // further down.
        if (!widget->isLive() || !widget->panel() || widget->alpha() == 0) continue;
        const auto* label = dynamic_cast<const Label*>(&*widget);
        if (label && label->text().empty()) continue;
        const Rect place = onScreen(widget->object(), label ? label->shownRect() : widget->rect());
        const Rect visible = common(place, windowOf(*widget, screen));
        if (visible.width <= touching || visible.height <= touching) continue;
        // A panel that isn't in the list gets the index panels.size() and so counts as lying in
        // front of all that are.
        const auto panel = std::find(panels.begin(), panels.end(), &*widget->panel()) - panels.begin();
        shown.push_back({&*widget, place, visible, {panel, widget->depth(), shown.size()}});
    }
    // The running number makes each order unique, so the result is fixed although std::sort
    // doesn't keep equal elements in place.
    std::sort(shown.begin(), shown.end(), [](const Shown& a, const Shown& b) { return a.order < b.order; });
    // A dialog has a shade as large as the screen, which takes all touches.
    for (size_t i = shown.size(); i-- > 0;) {
        // The search goes from front to back and stops at the foremost widget that takes touches
        // and covers the screen.
        if (!shown[i].widget->isTouchable() || !isWithin(screen, shown[i].visible)) continue;
        // The shade itself stays as the first entry: if it has index 4 of 9, the four behind it go
        // and five are left.
        shown.erase(shown.begin(), shown.begin() + static_cast<std::ptrdiff_t>(i));
        break;
    }
    return shown;
}

// The parts of one thing have no panel of their own around them, and the rows of a list may form a line.
bool areParts(const Widget& a, const Widget& b) {
    // Climbs from the first widget to the nearest object that also has the second below it. If the
    // two share none, they are not parts of one thing.
    const Object* common = &a.object();
    while (common && !b.object().isBelow(*common)) common = common->parent();
    return common && (!common->get<Panel>() || common->get<ScrollView>());
}

std::string nameOf(const Shown& one) {
    const auto* label = dynamic_cast<const Label*>(one.widget);
    return one.widget->object().path() + (label ? " \"" + label->text() + "\"" : "");
}

// Each function compares a widget with those that are drawn after it.
using Others = std::span<const Shown>;
using Faults = std::vector<std::string>;

// Text that is covered counts as a fault only if the thing in front is another label or paints
// something; an invisible touch area doesn't hide it.
void checkText(const Label& label, const Shown& one, Others others, Faults& faults) {
    if (label.isCut()) faults.push_back("is cut");
    // A shown size of 12 at a zoom of 1.4 gives 16.8, which is less than 18 and is reported.
    if (Zoom::forFingers && label.shownFontSize() * Zoom::at(label.object()) < leastText) faults.push_back("is too small");
    for (const Shown& other : others) {
        if (isFamily(label, *other.widget) || !overlap(one.visible, other.visible)) continue;
        // This must come before the test for paint, or such a control would be reported. It also
        // ends the search, so nothing further in front is reported either.
        if (other.widget->get<Control>() && isWithin(one.visible, other.visible)) break;    // stands in for the text
        if (dynamic_cast<const Label*>(other.widget) || paints(*other.widget))
            faults.push_back("lies below " + nameOf(other));
    }
}

void checkFrame(const Shown& one, Others others, Faults& faults) {
    for (const Shown& other : others) {
        // One inside the other is fine, whichever is in front. Frames from 0 to 100 and from 90 to
        // 190 at the same height share 10 units and neither holds the other, so they lie across.
        const bool isAcross = overlap(one.visible, other.visible) && !isWithin(one.visible, other.visible) &&
                              !isWithin(other.visible, one.visible);
        if (isAcross && isFrame(*other.widget) && !isFamily(*one.widget, *other.widget) &&
            !areParts(*one.widget, *other.widget))
            faults.push_back("lies across " + nameOf(other));
    }
}

void checkControl(const Control& control, const Shown& one, Others others, Faults& faults) {
    // A plain row may only explain itself when it is touched, and a list scrolls without its bar.
    if (Zoom::forFingers && control.takesFingers() && paints(*one.widget) && !dynamic_cast<const ScrollBar*>(&control)) {
        // Half a unit is left for rounding: 59.5 passes, 59.4 doesn't. The whole place is
        // measured, so a control that is partly scrolled away isn't called too small.
        if (one.place.height < leastControl - 0.5f) faults.push_back("is too low");
        if (one.place.width < leastControl - 0.5f) faults.push_back("is too narrow");
    }
    for (const Shown& other : others) {
        // Whether the other one paints doesn't matter here, because an invisible widget can take
        // the touch as well.
        const bool isOther = other.widget->isTouchable() && !isFamily(*one.widget, *other.widget);
        if (isOther && overlap(one.visible, other.visible)) faults.push_back("lies below " + nameOf(other));
    }
}

}

std::vector<std::string> layoutFaults(const Object& object) {
    const Ref<UiRoot> above = object.getInParents<UiRoot>(), root = above ? above : UiRoot::current();
    if (!root) return {};
    // Has to come before shownBelow, which reads the panels' order, regions and alpha.
    Panel::refreshAll();
    const Vector2 size = root->size();
    // The middle is 0 0, so a root of 1067 x 600 reaches from -533.5 to 533.5 and from -300 to
    // 300.
    const std::vector<Shown> shown = shownBelow(object, {-size.x / 2, -size.y / 2, size.x, size.y});
    std::vector<std::string> all;
    for (size_t i = 0; i < shown.size(); ++i) {
        const Shown& one = shown[i];
        const Object& owner = one.widget->object();
        // Empty for the last entry, which has nothing in front of it.
        const Others others = std::span(shown).subspan(i + 1);
        const auto* label = dynamic_cast<const Label*>(one.widget);
        const Ref<Control> control = one.widget->isTouchable() ? owner.get<Control>() : nullptr;
        Faults faults;
        // Content of a ScrollView is exempt, since being partly out of view is normal there.
        if ((label || control) && !isWithin(one.place, one.visible) && !owner.getInParents<ScrollView>())
            faults.push_back("is half outside");
        if (label) checkText(*label, one, others, faults);
        if (isFrame(*one.widget)) checkFrame(one, others, faults);
        // A label that is also a control is checked as text only.
        if (control && !label) checkControl(*control, one, others, faults);
        for (const std::string& fault : faults) all.push_back(nameOf(one) + ' ' + fault);
    }
    return all;
}

}
