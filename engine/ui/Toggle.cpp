#include "engine/ui/Toggle.h"

namespace tess {

Ref<Toggle> Toggle::current;

void Toggle::describe(Describe<Toggle>& toggle) {
    toggle.property("value", &Toggle::value, &Toggle::setValue)
        .field("group", &Toggle::group)
        .field("allMayBeOff", &Toggle::allMayBeOff)
        .field("onChange", &Toggle::onChange)
        .field("onMark", &Toggle::onMark)
        .field("offMark", &Toggle::offMark)
        .method("OnClick", &Toggle::click);
}

Toggle& Toggle::standIn() {
    Toggle& toggle = standInOf<Toggle>();
    toggle.onChange.clear();
    return toggle;
}

void Toggle::created() {
    startsOn_ = value_;
    showMarks();
    Control::created();
}

void Toggle::setValue(bool on) {
    if (!assign(*this, value_, on)) return;
    if (!owner() || !object().scene()) return;    // still data
    showMarks();
    showState();
    if (on && !group.empty()) {
        for (const Ref<Toggle>& other : sameGroup()) {
            if (other) other->setValue(false);
        }
    }
    // A handler of the others may have changed this one again; then its own handlers have run.
    if (value_ == on) runAsCurrent(current, *this, onChange);
}

std::vector<Ref<Toggle>> Toggle::sameGroup() const {
    static const Name siblings = "siblings";
    const Object* parent = object().parent();
    std::vector<Ref<Toggle>> others;
    if (group != siblings || !parent) {
        others = object().root().getAllBelow<Toggle>(true);
    } else {
        for (const Object* child : parent->children()) others.push_back(child->get<Toggle>());
    }
    std::erase_if(others, [&](const Ref<Toggle>& other) { return !other || other == *this || other->group != group; });
    return others;
}

void Toggle::click() {
    if (isEnabled() && (!value_ || group.empty() || allMayBeOff)) setValue(!value_);
}

void Toggle::showMarks() {
    if (onMark) onMark->setActive(value_);
    if (offMark) offMark->setActive(!value_);
}

}
