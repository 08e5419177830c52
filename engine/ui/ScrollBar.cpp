/*
 * Turns the pointer's place into a value and the value into the margins of the foreground, which
 * travels only over the part of the bar that it leaves free.
 */
#include "engine/ui/ScrollBar.h"

namespace tess {

void ScrollBar::describe(Describe<ScrollBar>& bar) {
    bar.field("background", &ScrollBar::background)
        .field("foreground", &ScrollBar::foreground)
        .property("barSize", &ScrollBar::barSize, &ScrollBar::setBarSize);
}

void ScrollBar::setBarSize(float size) {
    if (assign(*this, barSize_, clamp01(size))) showValue();
}

// The pointer keeps its place on the part that it holds; beside it, it takes the middle.
void ScrollBar::press(bool down) {
    // Not Slider's press, which would move the bar before the grip is known.
    Control::press(down);
    if (!down) return;
    // With value 0.5 and size 0.2 the foreground starts at 0.4; a press at 0.45 grips it at 0.05
    // and moveTo() gives 0.5 again.
    float inside = pointerPlace() - value() * (1 - barSize_);
    grip_ = inside >= 0 && inside <= barSize_ ? inside : barSize_ / 2;
    moveTo(pointerPlace());
}

void ScrollBar::moveTo(float place) {
    // A full bar has no way to go, and the division would be by 0.
    if (barSize_ < 1) setValue((place - grip_) / (1 - barSize_));
}

void ScrollBar::showValue() {
    if (!foreground) return;
    const float before = value() * (1 - barSize_), behind = (1 - value()) * (1 - barSize_);
    if (isUpright)
        foreground->setMargins(0, 0, Length(before, 0), Length(behind, 0));
    else
        foreground->setMargins(Length(before, 0), Length(behind, 0), 0, 0);
}

}
