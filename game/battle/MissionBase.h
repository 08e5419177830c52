#pragma once

#include "game/core/MapTable.h"
#include "game/rules/GameTypeControllerBase.h"

namespace tess {

// A battle with a goal. Each player reaches or misses the goal for himself. The goal's numbers are in the mission's record.
class MissionBase : public GameTypeControllerBase {
    COMPONENT(MissionBase, GameTypeControllerBase)

public:
    void configure(const List<int>& mission) override { numbers_ = mission; }
    void BeginGame() override;
    bool takesMonster(const std::string& kind) const override;
    bool mayClose() const override { return true; }    // when he has reached his own goal

protected:
    void update() override;
    virtual void play() {}    // runs in each frame of the battle

    int number(size_t place, int otherwise = 0) const;
    void finish(bool won, const std::string& why);
    void tellProgress(const std::string& progress);    // shown behind the goal

    // Sets the time limit of the battle. Late joiners get the remaining time from the master.
    static void limitTime(float seconds);

    // Monsters; called on the master
    static void SpawnMonsters(int monsterType, int wave);
    int refillPlaces();    // creates monsters at places whose monster has been dead for a while; returns their number

private:
    List<int> numbers_;
    std::string goal_;
    float nextRefill_ = 0;
};

// Template of the next monster: of row monsterType; for −1 a random kind of that wave (−1: any early wave). Empty when there
// is no such monster.
std::string missionMonster(const List<MonsterDesc>& kinds, int monsterType, int wave);

}
