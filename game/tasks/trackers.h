#pragma once

#include "game/tasks/TaskBase.h"

// The trackers of the different types of tasks.
namespace tess {

// Counts players killed by this client's avatar: all, by certain weapons, or by headshots.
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

// Counts for the three goals of the day.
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

// Counts one kind of bonus at the end of each round.
class TaskGainBonus : public TaskBase {
    COMPONENT(TaskGainBonus, TaskBase)

public:
    int bonus = 0;    // row of the bonus table
    void configure(const std::vector<Value>& config) override;
    void bonusEarned(int row) override;
};

// Counts the time for which this client's avatar is alive, over several battles.
class TaskHoldNSecond : public TaskBase {
    COMPONENT(TaskHoldNSecond, TaskBase)

protected:
    void play() override;

private:
    float aliveTime_ = 0;    // seconds that aren't added to the progress yet
};

// Checks things that the player has to own. The menu offers the reward when he owns them.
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
