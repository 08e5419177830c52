#pragma once

#include "game/progress/TaskDesc.h"
#include "game/rules/BattleListener.h"

#include <optional>

namespace tess {

// Follows one of the tasks that the player is offered. Each has a tracker on the object "Tasks", which stays for the whole
// run, so what is counted in a battle is still there when the menu comes back.
class TaskBase : public BattleListener {
    COMPONENT(TaskBase, BattleListener)

public:
    Asset<TaskDesc> taskDesc;
    bool completed = false;    // the goal of the task is reached

    static void Validate();    // gives each open task a tracker, and removes all others
    static Ref<TaskBase> Get(const TaskDesc& task);
    static int reached(const TaskDesc& task, size_t part = 0);    // progress of a part, the running battle included

    virtual void configure(const std::vector<Value>& /*config*/) {}
    virtual int counted(size_t part) const {
        return part < counted_.size() ? counted_[part] : 0;
    }                  // progress that the server hasn't heard of
    void EndGame();    // tells the server the progress of this battle

protected:
    void update() override;
    virtual void play() {}    // runs in each frame of a battle
    void count(size_t part, int more = 1);
    void Done() { completed = true; }

private:
    void note();

    List<int> counted_;              // in this battle, by part of the task
    std::optional<float> noteAt_;    // game time
    bool wasPlaying_ = false;
};

}
