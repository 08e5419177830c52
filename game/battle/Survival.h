#pragma once

#include "game/battle/waves.h"
#include "game/referee/PublishedState.h"
#include "game/rules/GameTypeControllerBase.h"

#include <algorithm>

namespace tess {

// The players fight together against waves of monsters. The master runs the waves, and their state is in the room's
// properties, so a new master can continue. The battle ends when no player is alive, or after the last wave.
class Survival : public GameTypeControllerBase {
    COMPONENT(Survival, GameTypeControllerBase)

public:
    enum State { wave = 1, endwave = 2, prewave = 3, end = 4 };
    int state() const { return state_.state(); }
    int maxWave = 30, survivalWaveNum = 0;    // the last wave and the present one, from 0; also the number of beaten waves
    float pause() const;                      // seconds until the next wave; 0 while one runs
    float scarcity() const override { return static_cast<float>(survivalWaveNum) * 0.01f; }

    void UpdateState(const Table& room) override;
    void stream(ViewStream& stream, const CallInfo& info) override;
    bool returnsByItself() const override;
    bool waitsForMaster() const override;
    bool masterIsQuick() const override { return state() != wave; }
    bool mayClose() const override { return survivalWaveNum > 1; }
    void becameMaster() override;
    bool bringsSupplies() const override { return state() != wave; }
    bool takesMonster(const std::string& kind) const override;
    size_t monsterLimit() const override;

protected:
    void update() override;

private:
    void MonsterDead();
    PublishedState::Rule ruleOf(int next, float seconds, int number) const;
    static bool hasStanding();
    static void countSuppliesAnew();
    void run();
    void beginPause(float seconds);
    void beginWave();
    void runWave();
    void endWave();
    void spawn(int players);
    void finish(bool won, bool wasAway);    // wasAway: the line was gone when the siege ended
    bool awaitsFallen() const;
    void markFallen();
    void tellOrder();

    PublishedState state_{"state", "time", "nextwave"};
    std::vector<MonsterWave> selectedMonsters;
    int total_ = 0, cap_ = 0;    // numbers of the wave's monsters for one player: all, and at the same time
    int survivalKilledMonsters = 0;
    bool hasMissedKills_ = true;    // of the running wave
    float nextStep_ = 0, nextSpawn_ = 0;
    float movedOnAt_ = 0;    // game time of the last new state or dead monster
    float livingAt_ = 0;     // game time when somebody was last seen alive
};

}
