/*
 * Runs a line of timed messages from update(): while one is showing it slides and later fades, and
 * when its time is over the next one is taken or the panel is hidden. Texts for the menu go
 * through a static reference, and wait in `untold_` while no line is registered.
 */
#include "game/ui/SystemMessages.h"

namespace tess {

void SystemMessages::describe(Describe<SystemMessages>& messages) {
    messages.field("panel", &SystemMessages::panel)
        .field("label", &SystemMessages::label)
        .field("from", &SystemMessages::from)
        .field("to", &SystemMessages::to)
        .field("speed", &SystemMessages::speed);
}

void SystemMessages::ShowMessage(const std::string& text, Color color, float seconds) {
    label->transform().setLocalPosition(from);
    step_ = 0;
    // Ends the current message, so that the next update() takes the new one.
    until_ = 0;
    waiting_.clear();
    PushMessage(text, color, seconds);
}

void SystemMessages::PushMessage(const std::string& text, Color color, float seconds) {
    waiting_.push_back({text, color, seconds});
}

void SystemMessages::tellInMenu(const std::string& text) {
    if (ofMenu_)
        ofMenu_->ShowMessage(text, {}, 5);
    else
        untold_ = text;
}

void SystemMessages::showInMenu() {
    ofMenu_ = *this;
    // `ofMenu_` is set by now, so the text is shown and not stored again. The exchange empties the
    // store.
    if (!untold_.empty()) tellInMenu(std::exchange(untold_, {}));
}

void SystemMessages::update() {
    float left = until_ - gameTime();
    if (left > 0) {
        if (left < 1) panel->setAlpha(panel->alpha() - 0.01f);
        label->transform().setLocalPosition({0, lerp(from.y, to.y, step_), 0});
        step_ += speed * frameTime();
    } else if (waiting_.empty()) {
        panel->setAlpha(0);
    } else {
        label->setText(waiting_.back().text);
        label->setColor(waiting_.back().color);
        until_ = gameTime() + waiting_.back().time;
        waiting_.pop_back();
        panel->setAlpha(1);
    }
}

}
