#pragma once

#include "game/battle/PublishedState.h"
#include "game/battle/waves.h"
#include "game/rules/GameTypeControllerBase.h"

namespace tess {

// Players together against one wave of monsters after the other. The master runs the waves; what stands in the room lets the
// next one go on with them. It is over once nobody lives, or nothing comes any more.
class Survival : public GameTypeControllerBase {
    COMPONENT(Survival, GameTypeControllerBase)

public:
    enum State { wave = 1, endwave = 2, prewave = 3, end = 4 };
    int state() const { return state_.state(); }
    int maxWave = 30, survivalWaveNum = 0;
    float pause() const;    // seconds until the next wave; 0 while one runs
    float scarcity() const override { return static_cast<float>(survivalWaveNum) * 0.01f; }

    void UpdateState(const Table& room) override;
    void stream(ViewStream& stream, const CallInfo& info) override;

protected:
    void update() override;

private:
    void MonsterDead() { ++survivalKilledMonsters; }
    void run();
    void beginPause(float seconds);
    void beginWave();
    void runWave();
    void endWave();
    void spawn(int players);
    void finish(bool won);
    void markFallen();

    PublishedState state_{"state", "time"};
    std::vector<MonsterWave> selectedMonsters;
    int total_ = 0, cap_ = 0;    // of the wave, for one player
    int survivalKilledMonsters = 0;
    float nextStep_ = 0, nextSpawn_ = 0;
};

}
