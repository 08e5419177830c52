#include "game/ui/toggles.h"

#include "engine/ui/Tooltip.h"

#include <utility>

namespace tess {

void ToggleButton::describe(Describe<ToggleButton>& toggle) {
    toggle.field("mNormalSprite", &ToggleButton::mNormalSprite)
        .property("value", &ToggleButton::value, &ToggleButton::setValue);
}

void ToggleButton::created() {
    button = get<Button>();
    if (std::exchange(value_, false)) setValue(true);
}

void ToggleButton::setValue(bool on) {
    if (value_ == on) return;
    value_ = on;
    if (!button) return;
    if (on) _SavedNormalSprite = button->normalSprite();
    button->setNormalSprite(on ? mNormalSprite : _SavedNormalSprite);
}

void ToggleTextButton::describe(Describe<ToggleTextButton>& toggle) {
    toggle.field("label", &ToggleTextButton::label)
        .field("states", &ToggleTextButton::states)
        .field("onChange", &ToggleTextButton::onChange)
        .method("OnClick", &ToggleTextButton::click);
}

void ToggleTextButton::setValue(bool on) {
    ToggleButton::setValue(on);
    if (label && states.size() > 1) label->setText(states[on]);
}

void ToggleTextButton::click() {
    setValue(!value());
    runAsCurrent(current, *this, onChange);
}

void ToggleState::describe(Describe<ToggleState>& toggle) {
    toggle.field("objects", &ToggleState::objects).property("state", &ToggleState::state, &ToggleState::setState);
}

void ToggleState::setState(int state) {
    if (state < 0 || state >= static_cast<int>(objects.size())) return;
    state_ = state;
    show();
}

Ref<Object> ToggleState::current() const { return objects.empty() ? Ref<Object>() : objects[state_]; }

void ToggleState::show() {
    for (size_t i = 0; i < objects.size(); ++i) {
        if (objects[i]) objects[i]->setActive(static_cast<int>(i) == state_);
    }
}

void DayToggle::describe(Describe<DayToggle>& toggle) {
    toggle.field("sprite", &DayToggle::sprite)
        .field("states", &DayToggle::states)
        .field("hints", &DayToggle::hints)
        .field("state", &DayToggle::state)
        .field("onChange", &DayToggle::onChange)
        .method("OnClick", &DayToggle::click)
        .method("OnTooltip", &DayToggle::showHint);
}

void DayToggle::click() {
    if (states.empty()) return;
    state = (state + 1) % static_cast<int>(states.size());
    if (sprite) sprite->setSprite(states[state]);
    current = *this;
    onChange.run(*this);
}

void DayToggle::showHint(bool on) { Tooltip::show(on && state < static_cast<int>(hints.size()) ? hints[state] : ""); }

void UIToggleIcon::describe(Describe<UIToggleIcon>& icon) {
    icon.field("enabledSprite", &UIToggleIcon::enabledSprite).field("disabledSprite", &UIToggleIcon::disabledSprite);
}

void UIToggleIcon::start() {
    const bool isEnabled = get<Button>()->isEnabled();
    if (enabledSprite) enabledSprite->setActive(isEnabled);
    if (disabledSprite) disabledSprite->setActive(!isEnabled);
}

void UIToggleTextColor::describe(Describe<UIToggleTextColor>& color) {
    color.field("target", &UIToggleTextColor::target)
        .field("idle", &UIToggleTextColor::idle)
        .field("pressed", &UIToggleTextColor::pressed);
}

void UIToggleTextColor::created() {
    get<Toggle>()->onChange.add(Delegate([this] { target->setColor(Toggle::current->value() ? pressed : idle); }));
}

void UICheckItem::describe(Describe<UICheckItem>& row) {
    row.field("check", &UICheckItem::check)
        .field("item", &UICheckItem::item)
        .field("itemSprite", &UICheckItem::itemSprite)
        .field("label", &UICheckItem::label);
}

}
