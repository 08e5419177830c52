#include "game/ui/hoverScale.h"

#include "engine/ui/Tween.h"
#include "engine/ui/events.h"

namespace tess {

void HoverScale::describe(Describe<HoverScale>& scale) {
    scale.field("tweenTarget", &HoverScale::tweenTarget)
        .field("hover", &HoverScale::hover)
        .field("pressed", &HoverScale::pressed)
        .field("duration", &HoverScale::duration)
        .method("OnHover", &HoverScale::takeHover)
        .method("OnSelect", &HoverScale::takeHover)
        .method("OnPress", &HoverScale::press);
}

void HoverScale::created() {
    if (!tweenTarget) tweenTarget = object();
    mScale = tweenTarget->transform().localScale();
}

void HoverScale::disabled() {
    if (!tweenTarget) return;
    if (Ref<TweenScale> running = tweenTarget->get<TweenScale>()) running->setAndStop(mScale);
}

void HoverScale::takeHover(bool over) { showHover(over); }
void HoverScale::showHover(bool over) { scaleTo(over || staysLarge() ? hover : Vector3(1)); }
void HoverScale::press(bool down) {
    if (down)
        scaleTo(pressed);
    else
        showHover(ui::hovered() == owner());
}

void HoverScale::scaleTo(Vector3 factor) {
    if (isLive()) TweenScale::begin(*tweenTarget, duration, mScale * factor);
}

void UIGroupScale::describe(Describe<UIGroupScale>& scale) { scale.field("groupCollider", &UIGroupScale::groupCollider); }

bool UIGroupScale::isInGroup(const Ref<Object>& hovered) const {
    if (!hovered) return false;
    return hovered->isBelow(object()) || (!groupCollider && hovered->parent() == object().parent());
}

void UIGroupScale::takeHover(bool over) {
    if (!over && isInGroup(ui::hovered())) return;
    misOver = over;
    showHover(over);
}

// Checks in each frame, because this object gets no event when the pointer leaves one of its siblings.
void UIGroupScale::update() {
    if (misOver) takeHover(false);
}

void UIToggleScale::describe(Describe<UIToggleScale>&) {}

void UIToggleScale::created() {
    HoverScale::created();
    get<Toggle>()->onChange.add(Delegate([this] { OnToggle(); }));
}

bool UIToggleScale::staysLarge() const { return get<Toggle>()->value(); }
void UIToggleScale::OnToggle() { showHover(ui::hovered() == owner()); }

}
