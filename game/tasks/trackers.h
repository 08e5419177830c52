#pragma once

#include "game/tasks/TaskBase.h"

// A tracker for each type of task.
namespace tess {

// Players that the own avatar has killed, with a weapon or a group of weapons, or only into the head.
class TaskKillNPlayers : public TaskBase {
    COMPONENT(TaskKillNPlayers, TaskBase)

public:
    int weaponId = any, weaponGroup = any;
    bool headshot = false;
    void configure(const std::vector<Value>& config) override;
    void hasKilled(const Ref<PlayerScript>& victim, int weaponType, bool headshot) override;

private:
    static constexpr int any = -1;
};

// The three goals of a day.
class TaskDayli3 : public TaskBase {
    COMPONENT(TaskDayli3, TaskBase)

public:
    List<SubTaskDesc> subtask;
    void configure(const std::vector<Value>& config) override;
    void hasKilled(const Ref<PlayerScript>& victim, int weaponType, bool headshot) override;
};

class TaskKillNMonsters : public TaskBase {
    COMPONENT(TaskKillNMonsters, TaskBase)

public:
    int monsterType = -1;    // −1: any
    void configure(const std::vector<Value>& config) override;
    void hasKilledMonster(const Ref<Pawn>& monster) override;
};

// A kind of bonus that the end of a round is worth.
class TaskGainBonus : public TaskBase {
    COMPONENT(TaskGainBonus, TaskBase)

public:
    int bonus = 0;    // row of the bonus table
    void configure(const std::vector<Value>& config) override;
    void bonusEarned(int row) override;
};

// Time that the own avatar is alive, in one battle after the other.
class TaskHoldNSecond : public TaskBase {
    COMPONENT(TaskHoldNSecond, TaskBase)

protected:
    void play() override;

private:
    float aliveTime_ = 0;    // seconds that aren't counted yet
};

// Things that the player has to own. The menu shows the reward as soon as he does.
class TaskBuy : public TaskBase {
    COMPONENT(TaskBuy, TaskBase)

public:
    void configure(const std::vector<Value>& config) override;
    int counted(size_t part) const override;

protected:
    void update() override;
    virtual int owned(size_t number) const = 0;

private:
    int number_ = 0;
};

class TaskBuyWeapon : public TaskBuy {
    COMPONENT(TaskBuyWeapon, TaskBuy)
    int owned(size_t number) const override;
};

class TaskBuyItem : public TaskBuy {
    COMPONENT(TaskBuyItem, TaskBuy)
    int owned(size_t number) const override;
};

}
