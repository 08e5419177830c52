/*
 * Draws a window anew on each gui call, with its lasting state in the fields. Text, list and
 * scroll position are changed by the controls in the same pass that shows them.
 */
#include "samples/ImmediateControls.h"

#include "engine/gui/Gui.h"
#include "samples/Turntable.h"

#include <limits>
#include <utility>

namespace tess::samples {

void ImmediateControls::describe(Describe<ImmediateControls>& controls) {
    controls.field("turntable", &ImmediateControls::turntable);
}

void ImmediateControls::start() {
    for (int i = 1; i <= 30; ++i)
        lines_.push_back("Line " + std::to_string(i) + " of a list that scrolls by wheel and by drag");
}

void ImmediateControls::gui() {
    gui::box({20, 20, 400, 420});
    gui::Area area({36, 32, 368, 396});
    gui::label("Controls that exist while they are called");
    {
        gui::Row row;
        if (gui::textField(typed_) && !typed_.empty()) {
            // Moves the text into the list and leaves the field empty for the next line.
            lines_.push_back(std::exchange(typed_, {}));
            // A position beyond any list asks for its end, where the new line is.
            position_.y = std::numeric_limits<float>::max();
        }
        if (gui::button("Clear", gui::Width::natural)) lines_.clear();
    }
    turns_ = gui::toggle(turns_, "Turn the tower");
    turntable->setEnabled(turns_);

    gui::Scroll scroll(position_);
    for (size_t i = 0; i < lines_.size(); ++i) {
        gui::setColor(i % 5 == 4 ? Color{1, 0.71f, 0.18f, 1} : Color{});
        gui::label(lines_[i]);
    }
}

}
