/*
 * Keeps a value from 0 to 1, passes it to the fill of a sprite and runs the handlers when it
 * changes.
 */
#include "engine/ui/ProgressBar.h"

#include "engine/ui/Sprite.h"

namespace tess {

Ref<ProgressBar> ProgressBar::current;

void ProgressBar::describe(Describe<ProgressBar>& bar) {
    bar.property("value", &ProgressBar::value, &ProgressBar::setValue)
        .field("onChange", &ProgressBar::onChange)
        .field("bar", &ProgressBar::bar);
}

void ProgressBar::created() {
    Control::created();
    showValue();
}

void ProgressBar::setValue(float value) {
    if (!(value >= 0)) value = 0;    // NaN, too
    // The value is stored before this asks for an owner and a scene, so created() can show it
    // later.
    if (!assign(*this, value_, std::min(value, 1.f)) || !owner() || !object().scene()) return;
    showValue();
    runAsCurrent(current, *this, onChange);
}

void ProgressBar::showValue() { bar->setFill(value_); }

}
