#pragma once

#include "game/core/MapTable.h"
#include "game/rules/GameTypeControllerBase.h"

namespace tess {

// A battle with a goal, which each player reaches or misses for himself. Its numbers stand in the mission's record.
class MissionBase : public GameTypeControllerBase {
    COMPONENT(MissionBase, GameTypeControllerBase)

public:
    void configure(const List<int>& mission) override { numbers_ = mission; }
    void BeginGame() override;
    FinalCall finalCall() const override;

protected:
    void update() override;
    virtual void play() {}    // a frame of the battle

    int number(size_t place, int otherwise = 0) const;
    void finish(bool won, const std::string& why);
    void tellOrder(const std::string& order);
    void tellProgress(const std::string& progress);    // behind the goal

    // A time limit is that of the battle, so whoever comes late learns from the master what is left.
    static void limitTime(float seconds);

    // Monsters, on the master
    static void SpawnMonsters(int monsterType, int wave);
    int refillPlaces();    // of the map, some time after their monsters have died; returns how many

private:
    List<int> numbers_;
    std::string goal_, toldOrder_;
    float nextRefill_ = 0;
};

// Which monster comes next, by its template: that of a row of the table, or for −1 one of those that a wave has, −1 for any
// early wave. None when there is no such monster.
std::string missionMonster(const List<MonsterDesc>& kinds, int monsterType, int wave);

}
