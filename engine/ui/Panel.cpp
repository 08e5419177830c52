#include "engine/ui/Panel.h"

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Material.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/Zoom.h"
#include "engine/ui/screen.h"

namespace tess {

namespace {

std::vector<Panel*> shown;
bool orderChanged = false;
uint64_t allChanges = 0;

// Depth first, parents before their children, as in the file.
bool standsBefore(const Object& a, const Object& b) {
    auto way = [](const Object* object) {
        std::vector<size_t> way;
        for (; object; object = object->parent()) way.push_back(object->siblingIndex());
        return std::vector<size_t>(way.rbegin(), way.rend());
    };
    return way(&a) < way(&b);
}

std::optional<Rect> overlap(const Rect& a, const Rect& b) {
    Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
    Vector2 high(std::min(a.x + a.width, b.x + b.width), std::min(a.y + a.height, b.y + b.height));
    if (low.x >= high.x || low.y >= high.y) return {};
    return Rect{low.x, low.y, high.x - low.x, high.y - low.y};
}

}

void Panel::describe(Describe<Panel>& panel) {
    panel.property("depth", &Panel::ownDepth, &Panel::setDepth)
        .property("alpha", &Panel::alpha, &Panel::setAlpha)
        .property("clips", &Panel::clips, &Panel::setClips)
        .property("region", &Panel::ownRegion, &Panel::setBaseRegion)
        .property("clipOffset", &Panel::clipOffset, &Panel::setClipOffset)
        .method("redraw", &Panel::redraw);
}

// Order

// The first one that is enabled draws for its object.
Panel* Panel::on(const Object& object) {
    for (Component* component : object.components()) {
        if (component->isEnabled() && component->type().isA(staticType())) return static_cast<Panel*>(component);
    }
    return nullptr;
}

Panel* Panel::nearest(const Object* object) {
    for (; object; object = object->parent()) {
        if (Panel* panel = on(*object)) return panel;
    }
    return nullptr;
}

int Panel::depth() const {
    if (depth_ != asAround) return depth_;
    const Panel* panel = isStandIn(*this) ? nullptr : around();
    return panel ? panel->depth() : 0;
}

void Panel::setDepth(int depth) {
    if (assign(*this, depth_, depth)) orderChanged = true;
}

std::vector<Ref<Panel>> Panel::below(const Object& object) { return object.getAllBelow<Panel>(true); }

const std::vector<Panel*>& Panel::fromBackToFront() {
    if (std::exchange(orderChanged, false)) {
        std::vector<std::pair<int, Panel*>> order;
        for (Panel* panel : shown) order.emplace_back(panel->depth(), panel);
        std::sort(order.begin(), order.end(), [](const auto& a, const auto& b) {
            return a.first != b.first ? a.first < b.first : standsBefore(a.second->object(), b.second->object());
        });
        for (size_t i = 0; i < order.size(); ++i) shown[i] = order[i].second;
    }
    return shown;
}

// Life

void Panel::enabled() {
    shown.push_back(this);
    orderChanged = true;
    for (const Ref<Panel>& panel : object().getAll<Panel>()) panel->widgetsChanged();
    if (Panel* panel = around()) panel->widgetsChanged();
}

void Panel::disabled() {
    std::erase(shown, this);
    widgets_.clear();
    widgetsChangedAt(object());
}

void Panel::parentChanged() {
    orderChanged = true;
    if (const Object* parent = object().parent()) object().setLayer(parent->layer());
}

void Panel::widgetsChangedAt(const Object& object) {
    if (Panel* panel = nearest(&object)) panel->widgetsChanged();
}

// Looks and clipping

void Panel::setAlpha(float alpha) { assign(*this, alpha_, clamp01(alpha)); }

void Panel::setClips(bool clips) { assign(*this, clips_, clips); }
void Panel::setBaseRegion(Rect region) { assign(*this, region_, region); }
void Panel::setClipOffset(Vector2 offset) { assign(*this, clipOffset_, offset); }

Rect Panel::baseRegion() const {
    if (region_.width > 0 || isStandIn(*this)) return region_;
    Ref<Widget> widget = get<Widget>();
    return widget ? widget->rect() : Rect();
}

Rect Panel::finalRegion() const {
    Rect region = baseRegion();
    return {region.x + clipOffset_.x, region.y + clipOffset_.y, region.width, region.height};
}

std::array<Vector3, 4> Panel::worldCorners() const {
    Rect region = finalRegion();
    auto corner = [&](float x, float y) {
        return transform().pointToWorld({region.x + region.width * x, region.y + region.height * y, 0});
    };
    return {corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)};
}

std::optional<Rect> Panel::visibleRegion() const {
    std::optional<Rect> region;
    if (clips_) region = finalRegion();
    const Panel* outer = around();
    std::optional<Rect> outerRegion = outer ? outer->visibleRegion() : std::nullopt;
    if (!outerRegion) return region;
    Rect mapped = Placement::below(outer->object(), object()).inverse().boxOf(*outerRegion);
    return region ? overlap(*region, mapped).value_or(Rect()) : mapped;
}

float Panel::fullAlpha() const {
    const Panel* panel = around();
    return panel ? alpha_ * panel->fullAlpha() : alpha_;
}

// Drawing

void Panel::gather(Object& object, Widget* ground) {
    if (!object.isActive()) return;
    if (Panel* panel = on(object); panel && panel != this) return;
    for (Component* component : object.components()) {
        if (!component->isLive() || !component->type().isA(Widget::staticType())) continue;
        Widget* widget = static_cast<Widget*>(component);
        widget->panel_ = *this;
        widget->ground_ = ground;
        widget->placeKnown_ = false;
        widget->order_ = static_cast<uint32_t>(widgets_.size());
        widgets_.push_back(widget);
        if (widget->frame()) ground = widget;
    }
    for (size_t i = 0; i < object.children().size(); ++i) gather(object.child(i), ground);
}

void Panel::gatherWidgets() {
    if (!std::exchange(widgetsChanged_, false)) return;
    widgets_.clear();
    gather(object(), nullptr);
    std::sort(widgets_.begin(), widgets_.end(), [](const Widget* a, const Widget* b) {
        return a->depth_ != b->depth_ ? a->depth_ < b->depth_ : a->order_ < b->order_;
    });
}

const Placement& Panel::placeOf(Widget& widget) const {
    if (!widget.placeKnown_) {
        widget.place_ = Placement::below(object(), widget.object());
        widget.placeKnown_ = true;
        widget.transform().matrix();    // so that the next move is told
    }
    return widget.place_;
}

void Panel::refresh() {
    gatherWidgets();
    const std::optional<Rect> region = visibleRegion();
    const float pixels = pixelsPerUnit() * Zoom::at(object());
    if (!changed_ && region == drawnRegion_ && pixels == drawnPixels_) return;
    changed_ = false;
    drawnRegion_ = region;
    drawnPixels_ = pixels;
    ++changes_;
    ++allChanges;

    batch_.clear();
    batch_.clip(region);
    Canvas canvas(batch_, pixels);
    for (Widget* widget : widgets_) {
        guarded(*widget, "painting", [&] {
            Placement place = placeOf(*widget);
            place.origin.y -= widget->sunk();
            if (&widget->object() == &object()) place.origin += clipOffset_;    // the frame of a list doesn't scroll
            if (region && !overlap(*region, place.boxOf(widget->rectNow()))) return;
            canvas.moveTo(place);
            widget->paint(canvas);
        });
    }
}

void Panel::refreshAll() {
    UiRoot::followScreen();
    Layout::settle();
    int rank = 0;
    for (Panel* panel : fromBackToFront()) {
        panel->rank_ = ++rank;
        panel->refresh();
    }
}

void Panel::collect(DrawList& list) const {
    if (!tint_) tint_ = make<Material>();
    tint_->color.a = fullAlpha();
    if (tint_->color.a == 0) return;
    // The panel stays on whole pixels, like everything that it has drawn.
    Matrix4 place = transform().matrix();
    if (place[0].y == 0 && place[1].x == 0) {
        const Vector2 half = screenPixels() / 2.f, pixel = glm::floor(Vector2(place[3]) * half.y + half + 0.501f);
        place[3] = Vector4((pixel - half) / half.y, place[3].z, 1);
    }
    list.add(batch_, place, rank_, tint_.get());
}

// Pointer

Ref<Widget> Panel::widgetAt(Vector3 worldPoint) {
    if (fullAlpha() == 0) return {};
    const Vector2 point(transform().pointToLocal(worldPoint));
    if (std::optional<Rect> region = visibleRegion(); region && !region->contains(point)) return {};
    gatherWidgets();
    for (size_t i = widgets_.size(); i-- > 0;) {
        Widget& widget = *widgets_[i];
        const Vector2 inside = &widget.object() == &object() ? point - clipOffset_ : placeOf(widget).inverse()(point);
        if (widget.rectNow().contains(inside) && widget.isTouchable()) return widget;
    }
    return {};
}

uint64_t Panel::changesOfAll() { return allChanges; }

}
