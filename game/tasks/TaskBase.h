#pragma once

#include "game/progress/TaskDesc.h"
#include "game/rules/BattleListener.h"

#include <optional>

namespace tess {

// Counts the progress of a task that the player has been offered. Each task has a tracker on the object "Tasks", which
// exists for the whole run. So the progress of a battle is still there when the menu opens.
class TaskBase : public BattleListener {
    COMPONENT(TaskBase, BattleListener)

public:
    Asset<TaskDesc> taskDesc;
    bool completed = false;    // the goal of the task is reached

    static void Validate();    // gives each open task a tracker, and removes all others
    static Ref<TaskBase> Get(const TaskDesc& task);
    static int reached(const TaskDesc& task, size_t part = 0);    // progress of a part, including the running battle

    virtual void configure(const std::vector<Value>& /*config*/) {}
    // Progress that wasn't sent to the server yet.
    virtual int counted(size_t part) const { return part < counted_.size() ? counted_[part] : 0; }
    void EndGame();    // sends the progress of this battle to the server

protected:
    void update() override;
    virtual void play() {}    // runs in each frame of a battle
    void count(size_t part, int more = 1);
    void Done() { completed = true; }

private:
    void tellRest() const;
    void note();

    List<int> counted_;              // progress in this battle, by part of the task
    std::optional<float> noteAt_;    // game time of the next report
    bool wasPlaying_ = false;
};

}
