#include "game/tasks/TaskMenu.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/hud/hudValues.h"
#include "game/menus/rewards.h"
#include "game/net/OnlineManager.h"
#include "game/progress/TaskBox.h"
#include "game/tasks/TaskBase.h"
#include "game/tasks/TaskDoneDialog.h"
#include "game/tasks/taskRequests.h"
#include "game/tasks/taskTexts.h"
#include "game/ui/Tes2Menu.h"
#include "game/ui/pictures.h"

#include <algorithm>

namespace tess {

namespace {

std::string progressOf(const TaskDesc& task) {
    const bool isTime = task.Type == TaskType::holdNSeconds;
    auto text = [&](int number) { return isTime ? HUDTimer::textOf(number) : std::to_string(number); };
    const int goal = task.goals()[0];
    return text(std::min(TaskBase::reached(task), goal)) + "/" + text(goal);
}
float shareOf(const TaskDesc& task) {
    return static_cast<float>(TaskBase::reached(task)) / static_cast<float>(std::max(task.goals()[0], 1));
}

}

void TaskItem::describe(Describe<TaskItem>& item) {
    item.field("infoLabel", &TaskItem::infoLabel)
        .field("progress", &TaskItem::progress)
        .field("progressLabel", &TaskItem::progressLabel)
        .field("icon", &TaskItem::icon)
        .method("onItemClick", &TaskItem::onItemClick);
}

void TaskItem::FillTask(const Asset<TaskDesc>& task) {
    desc = task;
    infoLabel->setText(Localize::T(task->title));
    progress->setValue(shareOf(*task));
    progressLabel->setText(progressOf(*task));
    icon->setSprite(iconOf(task->Type));
}

void TaskItem::onItemClick() {
    if (Ref<TaskDialogStory> dialog = Tes2UI::FindDialog<TaskDialogStory>("dialog_task")) dialog->Open(desc);
}

void TaskMenu::describe(Describe<TaskMenu>& menu) {
    menu.field("grid", &TaskMenu::grid)
        .field("title", &TaskMenu::title)
        .field("itemTemplate", &TaskMenu::itemTemplate)
        .method("InvalidateTasks", &TaskMenu::InvalidateTasks);
}

void TaskMenu::InvalidateTasks() {
    if (!Tess::OH || !TaskBox::isValid) return;
    Tess::OH->tasks = TaskBox::selectTasks();
    TaskBase::Validate();
    for (const Ref<Object>& row : grid->items()) destroy(row);
    size_t rows = 0;
    for (const Asset<TaskDesc>& task : Tess::OH->tasks) {
        if (task->daily || rows++ >= mostRows) continue;
        copy(itemTemplate, grid->object()).get<TaskItem>()->FillTask(task);
    }
    if (title) title->setActive(rows > 0);    // hidden once all tasks are done
}

void TaskDialogStory::describe(Describe<TaskDialogStory>& dialog) {
    dialog.field("title", &TaskDialogStory::title)
        .field("desc", &TaskDialogStory::desc)
        .field("goal", &TaskDialogStory::goal)
        .field("allprogress", &TaskDialogStory::allprogress)
        .field("allgift", &TaskDialogStory::allgift)
        .field("alltx", &TaskDialogStory::alltx)
        .field("prize", &TaskDialogStory::prize)
        .field("progress", &TaskDialogStory::progress)
        .field("money1", &TaskDialogStory::money1)
        .field("bar", &TaskDialogStory::bar)
        .field("container", &TaskDialogStory::container)
        .field("itemTemplate", &TaskDialogStory::itemTemplate)
        .field("done", &TaskDialogStory::done)
        .field("play", &TaskDialogStory::play)
        .field("shop", &TaskDialogStory::shop)
        .method("Open", &TaskDialogStory::Open)
        .method("onClick", &TaskDialogStory::onClick)
        .method("onPlay", &TaskDialogStory::onPlay)
        .method("onShop", &TaskDialogStory::onShop)
        .method("InvalidateTasks", &TaskDialogStory::InvalidateTasks);
}

void TaskDialogStory::Open(const Asset<TaskDesc>& task) {
    taskDesc = task;
    object().setActive(true);
    InvalidateTasks();
}

void TaskDialogStory::InvalidateTasks() {
    if (!taskDesc) return;
    const TaskDesc& task = *taskDesc;
    story = TaskBox::FindStory(task.episode);
    title->setText(Localize::T(task.title));
    desc->setText(Localize::T("StoryTaskDesc" + std::to_string(task.id), ""));
    goal->setText(textOf(task));
    const auto place = std::ranges::find(story, taskDesc) - story.begin();
    allprogress->setText(formatText("{0}/{1}", place + 1, story.size()));
    progress->setText(progressOf(task));
    bar->setValue(shareOf(task));
    showBonuses(task.bonus, container, itemTemplate);
    money1->setText(moneyOf(task) > 0 ? inThousands(moneyOf(task)) : "");

    // The last task of each story has a weapon as its reward.
    const Bonuses& last = story.empty() ? task.bonus : story.back()->bonus;
    const auto weapon = std::ranges::find_if(last, [](const auto& reward) { return reward.first.type == 1; });
    const bool isLast = !story.empty() && story.back() == taskDesc;
    if (prize) prize->setActive(weapon != last.end() && !isLast);
    if (weapon != last.end()) {
        alltx->setSprite(pictureOf(thingOf(weapon->first)));
        allgift->setText(nameOf(thingOf(weapon->first)));
    }

    const bool isReached = task.isReached(0), isPaid = task.isCompleted(), isBought = TaskBox::isMenuTask(task.Type);
    done->object().setActive(isReached && !isPaid);
    play->object().setActive(!isReached && !isPaid && !isBought);
    shop->object().setActive(!isPaid && isBought);
}

void TaskDialogStory::onClick() {
    claimStory(taskDesc, [self = Ref(*this)] {
        if (self) self->object().setActive(false);
    });
}

void TaskDialogStory::onPlay() {
    Tess::OH->task = taskDesc;
    TaskBase::Validate();
    OnlineManager::instance()->PlayTask(*taskDesc);
}

void TaskDialogStory::onShop() {
    Tes2UI::CloseAllDialogs();
    Tes2Menu::instance()->OpenTab(taskDesc->Type == TaskType::buyWeapon ? "Arsenal_menu" : "items_menu");
}

}
