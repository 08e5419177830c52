#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/progress/TaskDesc.h"

namespace tess {

// A row for one of the three goals of the day, with its reward.
class UISubTaskItem : public Component {
    COMPONENT(UISubTaskItem, Component)

public:
    Ref<Label> TextTask, ProgressTask, PriseTask;
    Ref<ProgressBar> bar;
    Ref<Button> btn;         // takes the reward
    Ref<Label> take;         // the text on that button
    Ref<Object> open;        // shown until the goal is reached
    Ref<Object> complete;    // shown once the reward is paid
    void show(const TaskDesc& task, size_t part);
    void clear();
};

// The goals of the day.
class TaskDialogDaily3 : public Component {
    COMPONENT(TaskDialogDaily3, Component)

public:
    Asset<TaskDesc> taskDesc;    // empty on a day without goals
    List<Ref<UISubTaskItem>> items;
    Ref<Label> next;    // tells when the next goals come
    void Open(const Asset<TaskDesc>& task);
    void onBtn();
    // The small form of the page has a bar for each goal, and one button for all rewards.
    List<Ref<ProgressBar>> bars;
    Ref<Button> takeAll;
    Ref<Object> storyReward;    // shown while a finished goal of a story waits for its reward
    void onTakeAll();
    void InvalidateTasks();

protected:
    void created() override;
    void enabled() override;
};

}
