/*
 * Formats a remaining time and counts a label down by whole seconds.
 */
#include "game/ui/SecondsTimer.h"

#include "engine/base/Clock.h"
#include "engine/base/format.h"

#include <algorithm>

namespace tess {

std::string countdown(double seconds) {
    // The limit keeps the value within an int before the cast. 94079 seconds give 26 hours, 1567 %
    // 60 = 7 minutes and 59 seconds.
    const int left = static_cast<int>(std::clamp(seconds, 0.0, 2e9));
    return formatText("{0:00}:{1:00}:{2:00}", left / 3600, left / 60 % 60, left % 60);
}

void SecondsTimer::describe(Describe<SecondsTimer>& timer) {
    timer.field("timersecond", &SecondsTimer::timersecond).field("label", &SecondsTimer::label);
}

void SecondsTimer::ResetTimer(int seconds) {
    timersecond = seconds;
    // Gives the first second its full length.
    secondgametime = 0;
    label->setText(std::to_string(seconds));
}

void SecondsTimer::update() {
    secondgametime += frameTime();
    if (secondgametime < 1 || timersecond < 1) return;
    secondgametime = 0;
    label->setText(std::to_string(--timersecond));
}

}
