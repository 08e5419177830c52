#include "game/ui/SecondsTimer.h"

#include "engine/base/Clock.h"

namespace tess {

void SecondsTimer::describe(Describe<SecondsTimer>& timer) {
    timer.field("timersecond", &SecondsTimer::timersecond).field("label", &SecondsTimer::label);
}

void SecondsTimer::update() {
    secondgametime += frameTime();
    if (secondgametime < 1 || timersecond < 1) return;
    secondgametime = 0;
    label->setText(std::to_string(--timersecond));
}

}
