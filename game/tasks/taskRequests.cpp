#include "game/tasks/taskRequests.h"

#include "engine/base/Json.h"
#include "engine/scene/World.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/core/AuxFunc.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/menus/CasesDialog.h"
#include "game/menus/OpenChestDialog.h"
#include "game/menus/arrivals.h"
#include "game/progress/CaseBox.h"
#include "game/progress/TaskBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/NewThings.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

namespace {

// Adds money and things that the server has booked to the profile.
void takeReward(const Json& answer, const char* things, std::function<void()> shown) {
    if (const Json* money = answer.find("money")) Tess::GPS->playerMoney += TryConvert::ToInt(money->text());
    const Json* list = answer.find(things);
    const std::string text = list ? list->text() : "";
    const List<std::string_view> pieces = StringExtensions::Pieces(text, ';');
    const NewThings won;
    for (size_t i = 0; i + 1 < pieces.size(); i += 2) {
        const FastInventar thing = FastInventar::Parse(pieces[i]);
        const std::string count(pieces[i + 1]);
        CaseBox::take(thing, count);
        if (dynamic_cast<const ChestParamsObj*>(CaseBox::record(thing))) {    // opened at once
            arrivals::show([=] { OpenChestDialog::openOwned(thing.Num); });
            continue;
        }
        arrivals::show([=] { CaseGiftDialog::show(thing, count == "1" ? "" : "x " + count); });
    }
    won.carry();
    if (shown) arrivals::show(std::move(shown));    // shown after the gifts
    for (const char* news : {"ItemsCubesUpdate", "WeaponsUpdate"}) Tess::SendSceneMessage(news);
}

void take(TaskDesc& task, const Json& answer) {
    if (const Json* score = answer.find("score")) task.score = score->as<int>();
    if (const Json* progress = answer.find("progress")) task.progress = TaskBox::parseTaskParams(progress->text());
    Tess::SendSceneMessage("InvalidateTasks");
}

void request(const auto& kind, const Asset<TaskDesc>& task) {
    Tess::SS->Request(kind(task->id, task->score, TaskBox::EncodeProgress(task->progress)),
                      {*Tess::GPS, [task](const std::string& text) {
                           const Json answer = Json::parse(text);
                           take(*task, answer);
                           takeReward(answer, "gift", {});
                       }});
}

}

void tellTask(const Asset<TaskDesc>& task) { request(requests::tellTask, task); }

void noteTask(const TaskDesc& task, const std::vector<Value>& progress) {
    Tess::SS->Request(requests::noteTask(task.id, task.score, TaskBox::EncodeProgress(progress)));
}

// A claim without an answer isn't kept on the device. The player can claim the reward again, and then sees his gifts.
void claimParts(const Asset<TaskDesc>& task, int parts) {
    parts &= task->openRewards();
    if (parts == 0) return;
    TaskBox::updateTask(task->id, task->score | parts);
    request(requests::claimTaskParts, task);
}

void claimStory(const Asset<TaskDesc>& task, std::function<void()> shown) {
    constexpr int claimed = 597;
    if (task->score > 0 || !task->isReached(0)) return;
    TaskBox::updateTask(task->id, claimed);
    Tess::SS->Request(requests::claimTask(task->id, claimed, TaskBox::EncodeProgress(task->progress)),
                      {*Tess::GPS, [task, shown = std::move(shown)](const std::string& text) {
                           const Json answer = Json::parse(text);
                           take(*task, answer);
                           takeReward(answer, "bonus", shown);
                       }});
}

void finishBought(const Asset<TaskDesc>& task, int score, std::function<void()> paid) {
    TaskBox::updateTask(task->id, score);
    Tess::SS->Request(requests::finishTask(score, task->id),
                      {*Tess::GPS, [task, paid = std::move(paid)](const std::string& answer) {
                           Tess::OH->object().send("TaskEnd", answer);
                           if (task->isCompleted() && paid) paid();
                       }});
}

}
