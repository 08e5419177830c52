/*
 * Turns presses, drags and steps into a place from 0 to 1 and hands it to moveTo(), which
 * subclasses can replace; the thumb follows in showValue().
 */
#include "engine/ui/Slider.h"

#include "engine/ui/UiCamera.h"
#include "engine/ui/events.h"

namespace tess {

void Slider::describe(Describe<Slider>& slider) {
    slider.field("steps", &Slider::steps)
        .field("upright", &Slider::isUpright)
        .field("thumb", &Slider::thumb)
        .method("OnDrag", &Slider::drag);
}

float Slider::pointerPlace() const {
    const Rect rect = get<Widget>()->rect();
    const Vector3 point = transform().pointToLocal(UiCamera::current()->toWorld(ui::currentTouch().position));
    float place = isUpright ? (rect.y + rect.height - point.y) / rect.height : (point.x - rect.x) / rect.width;
    // With 5 steps a place of 0.6 becomes 2.4, is rounded to 2 and gives 0.5. One step or less
    // means no rounding, which also avoids dividing by 0.
    return steps > 1 ? rounded(clamp01(place) * (steps - 1)) / (steps - 1) : clamp01(place);
}

void Slider::press(bool down) {
    Control::press(down);
    if (down) moveTo(pointerPlace());
}

void Slider::move(int by) {
    // Without steps, one move is a twentieth of the bar.
    moveTo(clamp01(value() + static_cast<float>(by) / static_cast<float>(steps > 1 ? steps - 1 : 20)));
}

void Slider::hover(bool over) {
    Control::hover(over);
    if (thumb) thumb->transform().setLocalScale(Vector3(over ? 1.25f : 1.f));
}

void Slider::showValue() {
    ProgressBar::showValue();
    if (!thumb) return;
    // Half the thumb is taken off so that its middle, not its edge, stands at the value.
    const Vector2 half = thumb->size() / 2.f;
    if (isUpright)
        thumb->setMargins({}, {}, Length(value(), -half.y), {});
    else
        thumb->setMargins(Length(value(), -half.x), {}, {}, {});
}

}
