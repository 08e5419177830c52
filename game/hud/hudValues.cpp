#include "game/hud/hudValues.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "engine/ui/Zoom.h"

#include <algorithm>

namespace tess {

namespace {

constexpr size_t tasksOnPhones = 2;    // lines; a button lies below them
constexpr float patience = 0.3f;       // seconds without news, after which a display vanishes

}

void HUDBar::describe(Describe<HUDBar>& bar) {
    bar.field("label", &HUDBar::label)
        .field("bar", &HUDBar::bar)
        .field("format", &HUDBar::format)
        .field("showOneMinus", &HUDBar::showOneMinus)
        .property("value", &HUDBar::value, &HUDBar::setValue)
        .property("maxvalue", &HUDBar::maxvalue, &HUDBar::setMaxvalue);
}

void HUDBar::setValue(float value) {
    if (assign(*this, _value, value)) redraw();
}
void HUDBar::setMaxvalue(float value) {
    if (assign(*this, _maxvalue, value)) redraw();
}

void HUDBar::redraw() {
    bar->setValue(_maxvalue > 0 ? _value / _maxvalue : 0);
    const float number = showOneMinus ? _maxvalue - _value : _value;
    label->setText(format.empty() ? shortest(number) : formatText(format, number));
}

void HUDValue::describe(Describe<HUDValue>& value) {
    value.field("lable", &HUDValue::lable).field("sprite", &HUDValue::sprite);
}

void HUDValue::setValue(const std::string& text) {
    if (assign(*this, _cachedValue, text)) lable->setText(text);
}

void HUDTimer::describe(Describe<HUDTimer>& timer) {
    timer.field("label", &HUDTimer::label).property("timer", &HUDTimer::timer, &HUDTimer::setTimer);
}

void HUDTimer::setTimer(int seconds) {
    if (assign(*this, _timer, seconds)) Invalidate();
}
void HUDTimer::Invalidate() { label->setText(textOf(_timer)); }

std::string HUDTimer::textOf(int seconds) {
    if (seconds == BattleListener::notBegun) return "---";
    seconds = std::max(seconds, 0);
    return formatText("{0:00}:{1:00}", seconds / 60, seconds % 60);
}

void HUDAmmo::describe(Describe<HUDAmmo>& ammo) {
    ammo.field("label", &HUDAmmo::label)
        .field("labeltotal", &HUDAmmo::labeltotal)
        .field("sprite", &HUDAmmo::sprite)
        .field("names", &HUDAmmo::names);
}

void HUDTasks::describe(Describe<HUDTasks>& tasks) {
    tasks.field("grid", &HUDTasks::grid)
        .field("timer", &HUDTasks::timer)
        .field("counter", &HUDTasks::counter)
        .field("timerTask", &HUDTasks::timerTask)
        .field("counterTask", &HUDTasks::counterTask)
        .field("stepTemplate", &HUDTasks::stepTemplate);
}

void HUDTasks::taskMoved(const std::string& what, int reached, int goal) {
    if (!stepTemplate || !grid) return;
    auto step = std::ranges::find(steps_, what, &Step::what);
    if (step == steps_.end()) step = steps_.insert(step, {what, copy(stepTemplate, grid->object()), 0});
    step->until = gameTime() + shownFor;
    const bool isDone = reached >= goal;    // a tick says so, since the numbers are seconds for some tasks
    step->line->find("text")->get<Label>()->setText(isDone ? what : formatText("{0}  {1}/{2}", what, reached, goal));
    step->line->find("done")->setActive(isDone);
    if (!Zoom::forFingers || steps_.size() <= tasksOnPhones) return;
    destroy(steps_.front().line);
    steps_.erase(steps_.begin());
}

void HUDTasks::killsLeft(const std::string& task, int kills) {
    counterTask->setText(task);
    counter->setValue(kills);
    counterUntil_ = gameTime() + patience;
}

void HUDTasks::secondsLeft(const std::string& task, int seconds) {
    timerTask->setText(task);
    timer->setTimer(seconds);
    timerUntil_ = gameTime() + patience;
}

void HUDTasks::update() {
    std::erase_if(steps_, [](const Step& step) {
        const bool isOver = gameTime() > step.until;
        if (isOver) destroy(step.line);
        return isOver;
    });
    size_t lines = steps_.size();
    auto show = [&lines](Object& line, float until) {
        const bool hasPlace = !Zoom::forFingers || lines < tasksOnPhones;
        line.setActive(hasPlace && gameTime() < until);
        lines += line.isActive();
    };
    if (timer) show(timer->object(), timerUntil_);
    if (counter) show(counter->object(), counterUntil_);
}

}
