/*
 * Keeps a label in step with the slider on the same object.
 */
#include "game/ui/SliderValue.h"

#include "engine/ui/Slider.h"

namespace tess {

void SliderValue::describe(Describe<SliderValue>& value) {
    value.field("label", &SliderValue::label).method("showValue", &SliderValue::show);
}

void SliderValue::start() {
    get<Slider>()->onChange.addOnce({*this, "showValue"});
    // Shows the starting value without waiting for a change.
    show();
}

// The cast cuts off decimals: 0.678 gives 67%.
void SliderValue::show() { label->setText(std::to_string(static_cast<int>(get<Slider>()->value() * 100)) + "%"); }

}
