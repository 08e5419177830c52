#include "game/tasks/TaskDialogDaily3.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/progress/TaskBox.h"
#include "game/tasks/TaskBase.h"
#include "game/tasks/taskRequests.h"
#include "game/tasks/taskTexts.h"

#include <cmath>

namespace tess {

namespace {

float shareOf(const TaskDesc& task, size_t part) {
    return static_cast<float>(TaskBase::reached(task, part)) / static_cast<float>(std::max(task.goals()[part], 1));
}

}

void UISubTaskItem::describe(Describe<UISubTaskItem>& item) {
    item.field("TextTask", &UISubTaskItem::TextTask)
        .field("ProgressTask", &UISubTaskItem::ProgressTask)
        .field("PriseTask", &UISubTaskItem::PriseTask)
        .field("bar", &UISubTaskItem::bar)
        .field("btn", &UISubTaskItem::btn)
        .field("take", &UISubTaskItem::take)
        .field("open", &UISubTaskItem::open)
        .field("complete", &UISubTaskItem::complete);
}

void UISubTaskItem::show(const TaskDesc& task, size_t part) {
    const int reached = TaskBase::reached(task, part), goal = task.goals()[part];
    const bool isPaid = task.isPaid(part), isReached = reached >= goal;
    const std::string reward = part < task.bonus.size() ? std::to_string(task.bonus[part].second) : "";
    TextTask->setText(textOf(task.parts()[part]));
    ProgressTask->setText(std::to_string(reached < 0 ? goal : reached) + "/" + std::to_string(goal));
    PriseTask->setText(reward);
    take->setText(formatText(Localize::T("TAKE {0}"), reward));
    bar->setValue(shareOf(task, part));
    if (open) open->setActive(!isPaid && !isReached);
    bar->object().setActive(!isPaid && !isReached);
    btn->object().setActive(!isPaid && isReached);
    if (complete) complete->setActive(isPaid);
}

void UISubTaskItem::clear() {
    TextTask->setText("");
    for (const Ref<Object>& part : {open, complete, btn ? btn->owner() : nullptr, bar ? bar->owner() : nullptr}) {
        if (part) part->setActive(false);
    }
}

void TaskDialogDaily3::describe(Describe<TaskDialogDaily3>& dialog) {
    dialog.field("next", &TaskDialogDaily3::next)
        .field("bars", &TaskDialogDaily3::bars)
        .field("takeAll", &TaskDialogDaily3::takeAll)
        .field("storyReward", &TaskDialogDaily3::storyReward)
        .method("onTakeAll", &TaskDialogDaily3::onTakeAll)
        .method("Open", &TaskDialogDaily3::Open)
        .method("onBtn", &TaskDialogDaily3::onBtn)
        .method("InvalidateTasks", &TaskDialogDaily3::InvalidateTasks);
}

void TaskDialogDaily3::created() { items = object().getAllBelow<UISubTaskItem>(true); }

void TaskDialogDaily3::enabled() {
    if (!Tess::OH || !TaskBox::isValid) return;
    InvalidateTasks();
    constexpr float minute = 60;
    if (!isInvoking("InvalidateTasks")) invokeRepeating("InvalidateTasks", minute, minute);    // a new day brings new goals
}

void TaskDialogDaily3::Open(const Asset<TaskDesc>&) { object().setActive(true); }

// Completed goals stay on the page until the next ones are offered.
void TaskDialogDaily3::InvalidateTasks() {
    if (!TaskBox::isValid) return;
    Tess::OH->tasks = TaskBox::selectTasks();
    TaskBase::Validate();
    auto isDaily = [](const Asset<TaskDesc>& task) { return task->Type == TaskType::daily3; };
    const TaskList& offered = Tess::OH->tasks;
    auto found = std::ranges::find_if(offered, isDaily);
    if (found != offered.end()) {
        taskDesc = *found;
    } else {
        taskDesc = nullptr;
        for (const Asset<TaskDesc>& task : TaskBox::tasks) {
            const bool isDone = isDaily(task) && task->isCompleted();
            if (isDone && (!taskDesc || task->dt > taskDesc->dt)) taskDesc = task;
        }
    }
    for (size_t part = 0; part < items.size(); ++part) {
        if (taskDesc && part < taskDesc->goals().size())
            items[part]->show(*taskDesc, part);
        else
            items[part]->clear();
    }
    for (size_t part = 0; part < bars.size(); ++part) bars[part]->setValue(taskDesc ? shareOf(*taskDesc, part) : 0);
    // The reward for a story's goal is taken in the list behind this card.
    const bool hasReward = std::ranges::any_of(
        offered, [&](const Asset<TaskDesc>& task) { return !isDaily(task) && !task->isCompleted() && task->isReached(0); });
    if (storyReward) storyReward->setActive(hasReward);
    if (takeAll) takeAll->object().setActive(taskDesc && taskDesc->openRewards());
    const bool isDone = taskDesc && taskDesc->isCompleted();
    const double hours = TaskBox::nextDaily().secondsSince(TaskBox::now()) / 3600;
    next->setText(hasReward ? Localize::T("A reward waits for you")
                  : isDone  ? formatText(Localize::T("new ones in {0} h"), static_cast<int>(std::ceil(hours)))
                            : "");
}

void TaskDialogDaily3::onBtn() {
    for (size_t part = 0; part < items.size(); ++part) {
        if (taskDesc && items[part]->btn == Button::current) claimParts(taskDesc, 1 << part);
    }
    InvalidateTasks();
}

void TaskDialogDaily3::onTakeAll() {
    if (taskDesc) claimParts(taskDesc, taskDesc->openRewards());
    InvalidateTasks();
}

}
