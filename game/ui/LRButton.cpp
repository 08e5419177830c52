#include "game/ui/LRButton.h"

namespace tess {

void LRButton::describe(Describe<LRButton>& button) {
    button.field("left", &LRButton::left)
        .field("right", &LRButton::right)
        .field("label", &LRButton::label)
        .field("onChange", &LRButton::onChange)
        .property("index", &LRButton::index, &LRButton::setIndex)
        .property("states", &LRButton::states, &LRButton::setStates)
        .method("onLeft", &LRButton::onLeft)
        .method("onRight", &LRButton::onRight);
}

void LRButton::start() {
    left->onClick.addOnce({*this, "onLeft"});
    right->onClick.addOnce({*this, "onRight"});
}

void LRButton::onLeft() { setIndex(index_ > 0 ? index_ - 1 : static_cast<int>(states_.size()) - 1); }
void LRButton::onRight() { setIndex(index_ + 1 < std::ssize(states_) ? index_ + 1 : 0); }

void LRButton::setIndex(int index) {
    index_ = std::max(0, std::min(index, static_cast<int>(states_.size()) - 1));
    show();
}

void LRButton::setStates(List<std::string> states) {
    states_ = std::move(states);
    show();
}

void LRButton::show() {
    if (states_.empty()) return;
    if (static_cast<size_t>(index_) < states_.size()) label->setText(states_[index_]);
    runAsCurrent(current, *this, onChange);
}

}
