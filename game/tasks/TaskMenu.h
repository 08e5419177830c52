#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Sprite.h"
#include "game/progress/TaskDesc.h"

namespace tess {

// The row of a story's task.
class TaskItem : public Component {
    COMPONENT(TaskItem, Component)

public:
    Asset<TaskDesc> desc;
    Ref<Label> infoLabel, progressLabel;
    Ref<ProgressBar> progress;
    Ref<Sprite> icon;
    void FillTask(const Asset<TaskDesc>& task);
    void onItemClick();
};

// The next task of each story.
class TaskMenu : public Component {
    COMPONENT(TaskMenu, Component)

public:
    static constexpr size_t mostRows = 3;
    Ref<Grid> grid;
    Ref<Object> title;               // heading of the stories
    Asset<Template> itemTemplate;    // has a TaskItem
    void InvalidateTasks();

protected:
    void enabled() override { InvalidateTasks(); }
};

// The row of a task: its goal, progress and reward, and its place in the story.
class TaskDialogStory : public Component {
    COMPONENT(TaskDialogStory, Component)

public:
    Asset<TaskDesc> taskDesc;
    List<Asset<TaskDesc>> story;
    Ref<Label> title, desc, goal, allprogress, allgift, progress, money1;
    Ref<ProgressBar> bar;
    Ref<Sprite> alltx;      // the prize of the last task
    Ref<Object> prize;      // contains all displays of that prize
    Ref<Grid> container;    // the rewards
    Asset<Template> itemTemplate;
    Ref<Button> done, play, shop;

    void Open(const Asset<TaskDesc>& task);
    void onClick();    // takes the reward
    void onPlay();
    void onShop();
    void InvalidateTasks();
};

}
