#include "game/tasks/TaskDoneDialog.h"

#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/rewards.h"
#include "game/progress/CaseBox.h"
#include "game/server/NewThings.h"
#include "game/tasks/taskRequests.h"

namespace tess {

int moneyOf(const TaskDesc& task) {
    int money = task.money;
    for (const auto& [reward, count] : task.bonus) money += reward.type == -1 ? count : 0;
    return money;
}

void TaskDoneDialog::describe(Describe<TaskDoneDialog>& dialog) {
    dialog.field("title", &TaskDoneDialog::title)
        .field("money1", &TaskDoneDialog::money1)
        .field("container", &TaskDoneDialog::container)
        .field("itemTemplate", &TaskDoneDialog::itemTemplate)
        .method("Open", &TaskDoneDialog::Open);
}

// The dialog shows the reward at once. The profile gets it with the server's answer.
void TaskDoneDialog::Open(const Asset<TaskDesc>& task) {
    tadskDesc = task;
    object().setActive(true);
    title->setText(Localize::T(task->title));
    money1->setText(moneyOf(*task) > 0 ? inThousands(moneyOf(*task)) : "");
    showBonuses(task->bonus, container, itemTemplate);
    constexpr int bought = 100;
    finishBought(task, bought, [task] {
        const NewThings won;
        for (const auto& [reward, count] : task->bonus) {
            if (reward.type >= 0) CaseBox::take(thingOf(reward), std::to_string(count));
        }
        won.carry();
        for (const char* news : {"ItemsCubesUpdate", "WeaponsUpdate", "InvalidateTasks"}) Tess::SendSceneMessage(news);
    });
}

}
