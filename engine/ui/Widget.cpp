#include "engine/ui/Widget.h"

#include "engine/ui/Layout.h"
#include "engine/ui/Look.h"
#include "engine/ui/Panel.h"
#include "engine/ui/events.h"

namespace tess {

void Widget::describe(Describe<Widget>& widget) {
    widget.property("width", &Widget::given<&Given::width>, &Widget::give<&Given::width, Length>)
        .property("height", &Widget::given<&Given::height>, &Widget::give<&Given::height, Length>)
        .property("left", &Widget::given<&Given::left>, &Widget::give<&Given::left, Length>)
        .property("right", &Widget::given<&Given::right>, &Widget::give<&Given::right, Length>)
        .property("top", &Widget::given<&Given::top>, &Widget::give<&Given::top, Length>)
        .property("bottom", &Widget::given<&Given::bottom>, &Widget::give<&Given::bottom, Length>)
        .property("marginsTo", &Widget::given<&Given::target>, &Widget::give<&Given::target, Ref<Widget>>)
        .property("grow", &Widget::given<&Given::grow>, &Widget::give<&Given::grow, float>)
        .property("pivot", &Widget::pivot, &Widget::setPivot)
        .property("depth", &Widget::depth, &Widget::setDepth)
        .property("color", &Widget::tint, &Widget::setTint)
        .property("alpha", &Widget::alpha, &Widget::setAlpha)
        .field("touchable", &Widget::touchable_);
}

// Size and place

Vector2 Widget::size() const {
    Layout::settle();
    if (!laidOut_ && owner() && !isStandIn(*this)) Layout::layOutAlone(const_cast<Widget&>(*this));
    return size_;
}

Rect Widget::rect() const {
    Vector2 size = this->size(), corner = -pivot_ * size;
    return {corner.x, corner.y, size.x, size.y};
}

void Widget::setWidth(Length width) { give<&Given::width>(width); }
void Widget::setHeight(Length height) { give<&Given::height>(height); }

void Widget::setSize(Vector2 size) {
    setWidth(size.x);
    setHeight(size.y);
}

void Widget::setPivot(Vector2 pivot) {
    if (!assign(*this, pivot_, pivot)) return;
    Layout::contentsChanged(*this);    // its children have moved as seen from here
    placeChanged();
}

void Widget::setMargins(Length left, Length right, Length top, Length bottom, Ref<Widget> target) {
    Given given = given_;
    given.left = left, given.right = right, given.top = top, given.bottom = bottom, given.target = target;
    if (assign(*this, given_, given)) placeChanged();
}

void Widget::changeMargins(Length left, Length right, Length top, Length bottom) {
    auto change = [](Length& low, Length& high, Length newLow, Length newHigh) {
        const bool movesOver = low.given != high.given && newLow.given != newHigh.given;
        if (newLow.given || movesOver) low = newLow;
        if (newHigh.given || movesOver) high = newHigh;
    };
    Given given = given_;
    change(given.left, given.right, left, right);
    change(given.top, given.bottom, top, bottom);
    if (assign(*this, given_, given)) placeChanged();
}

void Widget::mirror() { setMargins(given_.right, given_.left, given_.top, given_.bottom, given_.target); }

bool Widget::hasMargins() const {
    return given_.left.given || given_.right.given || given_.top.given || given_.bottom.given;
}

Ref<Widget> Widget::above() const {
    const Object* parent = object().parent();
    return parent ? parent->getInParents<Widget>() : nullptr;
}

bool Widget::covers(Vector3 worldPoint) const { return rect().contains(Vector2(transform().pointToLocal(worldPoint))); }

Rect Widget::rectOf(const Widget& other) const {
    const Object* parent = object().parent();
    Matrix4 toSpace = (parent ? parent->transform().inverseMatrix() : Matrix4(1)) * other.transform().matrix();
    Rect rect = other.rect();
    Vector2 a(toSpace * Vector4(rect.x, rect.y, 0, 1)),
        b(toSpace * Vector4(rect.x + rect.width, rect.y + rect.height, 0, 1));
    Vector2 low = glm::min(a, b), high = glm::max(a, b);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Looks

void Widget::setDepth(int depth) {
    if (assign(*this, depth_, depth)) orderChanged();
}

void Widget::setTint(Tint tint) {
    if (assign(*this, tint_, std::move(tint))) repaint();
}

void Widget::setColor(Color color) {
    color.a = clamp01(color.a);
    setTint(color);
}

void Widget::setAlpha(float alpha) {
    Tint tint = tint_;
    tint.color.a = clamp01(alpha);
    setTint(std::move(tint));
}

Color Widget::textColor() const {
    Color color = tint_.color;
    if (tint_.given) return color;
    const Widget* ground = ground_;
    while (ground && !ground->frame()->text) ground = ground->ground_;
    color = ground ? *ground->frame()->text : look().text;
    color.a *= tint_.color.a;
    return color;
}

float Widget::sunk() const {
    float sunk = 0;
    for (const Widget* ground = ground_; ground; ground = ground->ground_) sunk += ground->frame()->sink;
    return sunk;
}

// Pointer

bool Widget::isTouchable() const {
    if (touchable_ != Touchable::automatic) return touchable_ == Touchable::yes;
    const auto& parts = object().components();
    return std::any_of(parts.begin(), parts.end(),
                       [](const Component* part) { return part->isLive() && ui::takesPointer(part->type()); });
}

// Changes

void Widget::contentsChanged() {
    if (followsWidth_ || followsHeight_) Layout::contentsChanged(*this);
    repaint();
}

void Widget::placeChanged() { Layout::placeChanged(*this); }

void Widget::repaint() {
    if (Panel* panel = panel_.get()) panel->redraw();
}

void Widget::orderChanged() {
    if (Panel* panel = panel_.get()) panel->widgetsChanged();
}

Widget::Wanted Widget::contents(Vector2) const { return {}; }

void Widget::enabled() {
    transform().watch(*this);
    Panel::widgetsChangedAt(object());
    placeChanged();
}

void Widget::disabled() {
    transform().unwatch(*this);
    orderChanged();
    placeChanged();
}

void Widget::parentChanged() {
    wasPlaced_ = false;
    if (const Object* parent = object().parent())
        object().setLayer(parent->layer());    // the camera of its new place shows it
    if (!isLive()) return;
    orderChanged();
    Panel::widgetsChangedAt(object());
    placeChanged();
}

void Widget::poseChanged(Object&) {
    placeKnown_ = false;
    repaint();
}

}
