#include "game/tasks/TaskBase.h"

#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/progress/TaskBox.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/ServerScript.h"
#include "game/tasks/taskRequests.h"
#include "game/tasks/taskTexts.h"

namespace tess {

namespace {

const Type& trackerOf(TaskType type) {
    constexpr std::pair<TaskType, const char*> trackers[] = {{TaskType::gainBonus, "TaskGainBonus"},
                                                             {TaskType::holdNSeconds, "TaskHoldNSecond"},
                                                             {TaskType::killNMonsters, "TaskKillNMonsters"},
                                                             {TaskType::killNPlayers, "TaskKillNPlayers"},
                                                             {TaskType::buyWeapon, "TaskBuyWeapon"},
                                                             {TaskType::buyItem, "TaskBuyItem"},
                                                             {TaskType::daily3, "TaskDayli3"}};
    for (const auto& [known, name] : trackers) {
        if (known == type) return *Type::find(name);
    }
    return TaskBase::staticType();    // an unknown type of task has a tracker that counts nothing
}

// The battle screen shows all the time what is left of these tasks. The others tell each step.
bool isCountedDown(TaskType type) {
    return type == TaskType::killNPlayers || type == TaskType::killNMonsters || type == TaskType::holdNSeconds;
}

Ref<Object> trackersObject() { return Tess::OH ? Tess::OH->object().find("Tasks") : nullptr; }

std::vector<Ref<TaskBase>> trackers() {
    const Ref<Object> object = trackersObject();
    return object ? object->getAll<TaskBase>() : std::vector<Ref<TaskBase>>();
}

}

void TaskBase::describe(Describe<TaskBase>& task) {
    task.field("taskDesc", &TaskBase::taskDesc)
        .field("completed", &TaskBase::completed)
        .method("TellTheRest", &TaskBase::EndGame);    // sent when the window is closed in a battle
}

void TaskBase::Validate() {
    if (!Tess::OH) return;
    const auto& tasks = Tess::OH->tasks;
    for (const Ref<TaskBase>& tracker : trackers()) {
        if (tracker->taskDesc->isCompleted() || !tasks.contains(tracker->taskDesc)) world().removeNow(*tracker);
    }
    for (const Asset<TaskDesc>& task : tasks) {
        if (task->isCompleted() || Get(*task)) continue;
        Ref<Object> object = trackersObject();
        if (!object) object = Tess::OH->object().addChild("Tasks");
        auto& tracker = static_cast<TaskBase&>(object->add(trackerOf(task->Type)));
        tracker.taskDesc = task;
        tracker.configure(task->config);
    }
}

Ref<TaskBase> TaskBase::Get(const TaskDesc& task) {
    for (const Ref<TaskBase>& tracker : trackers()) {
        if (&*tracker->taskDesc == &task) return tracker;
    }
    return {};
}

int TaskBase::reached(const TaskDesc& task, size_t part) {
    const Ref<TaskBase> tracker = Get(task);
    return task.reached(part) + (tracker ? tracker->counted(part) : 0);
}

void TaskBase::update() {
    const bool plays = Tess::BCS && Tess::BCS->gameProcess == Battle::GameProcess::game;
    if (plays) play();
    if (plays && !completed && isCountedDown(taskDesc->Type)) tellRest();
    if (noteAt_ && gameTime() >= *noteAt_) note();
    if (std::exchange(wasPlaying_, plays) && !plays) EndGame();
}

// Battles in which the task can't move on don't show it.
void TaskBase::tellRest() const {
    const int rest = taskDesc->goals()[0] - reached(*taskDesc);
    const GameTypeTraits& battle = rules().traits();
    const bool isPossible = taskDesc->Type == TaskType::killNMonsters  ? battle.hasMonsters
                            : taskDesc->Type == TaskType::killNPlayers ? battle.mode != GameMode::cooperative
                                                                       : true;
    if (rest > 0 && isPossible)
        tellBattle(taskDesc->Type == TaskType::holdNSeconds ? &BattleListener::secondsLeft : &BattleListener::killsLeft,
                   shortTextOf(*taskDesc, 0), rest);
}

void TaskBase::count(size_t part, int more) {
    const int goal = taskDesc->goals()[part], before = taskDesc->reached(part) + counted(part);
    if (part >= counted_.size()) counted_.resize(part + 1);
    counted_[part] += more;
    constexpr float minute = 60;
    if (!noteAt_) noteAt_ = gameTime() + minute;
    const bool isDone = before + more >= goal;
    if (before < goal && (isDone || !isCountedDown(taskDesc->Type)))
        tellBattle(&BattleListener::taskMoved, shortTextOf(*taskDesc, part), before + more, goal);
    if (isDone && taskDesc->Type != TaskType::daily3) Done();
}

// A phone may end the program without notice, so the progress of a long battle is also sent before its end.
void TaskBase::note() {
    noteAt_.reset();
    std::vector<Value> progress;
    for (size_t part = 0; part < taskDesc->goals().size(); ++part)
        progress.emplace_back(taskDesc->reached(part) + counted(part));
    noteTask(*taskDesc, progress);
}

void TaskBase::EndGame() {
    noteAt_.reset();
    if (std::ranges::none_of(counted_, [](int count) { return count > 0; })) return;
    for (size_t part = 0; part < counted_.size(); ++part) taskDesc->add(part, counted_[part]);
    counted_.clear();
    tellTask(taskDesc);
}

}
