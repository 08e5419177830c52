#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/progress/TaskDesc.h"

namespace tess {

// One of the three goals of a day, and its reward.
class UISubTaskItem : public Component {
    COMPONENT(UISubTaskItem, Component)

public:
    Ref<Label> TextTask, ProgressTask, PriseTask;
    Ref<ProgressBar> bar;
    Ref<Button> btn;         // takes the reward
    Ref<Label> take;         // on it
    Ref<Object> open;        // seen until the goal is reached
    Ref<Object> complete;    // and once it was paid
    void show(const TaskDesc& task, size_t part);
    void clear();
};

// What is worth doing today.
class TaskDialogDaily3 : public Component {
    COMPONENT(TaskDialogDaily3, Component)

public:
    Asset<TaskDesc> taskDesc;    // none on a day without one
    List<Ref<UISubTaskItem>> items;
    Ref<Label> next;    // when there will be new goals
    void Open(const Asset<TaskDesc>& task);
    void onBtn();
    // Where there is little room, bars stand for the goals, and one button for all rewards.
    List<Ref<ProgressBar>> bars;
    Ref<Button> takeAll;
    void onTakeAll();
    void InvalidateTasks();

protected:
    void created() override;
    void enabled() override;
};

}
