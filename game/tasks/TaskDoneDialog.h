#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "game/progress/TaskDesc.h"

namespace tess {

// The reward for a task that was done in the shop.
class TaskDoneDialog : public Component {
    COMPONENT(TaskDoneDialog, Component)

public:
    Asset<TaskDesc> tadskDesc;
    Ref<Label> title, money1;
    Ref<Grid> container;
    Asset<Template> itemTemplate;    // has an ItemDescIcon
    void Open(const Asset<TaskDesc>& task);
};

int moneyOf(const TaskDesc& task);

}
