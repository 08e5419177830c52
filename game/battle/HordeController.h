#pragma once

#include "game/rules/GameTypeControllerBase.h"

namespace tess {

// Monsters come without end, with new kinds every minute, until this player's avatar dies.
class HordeController : public GameTypeControllerBase {
    COMPONENT(HordeController, GameTypeControllerBase)

public:
    int aliveLimit = 4;    // monsters at a time
    int wave = 0;

protected:
    void start() override;
    void update() override;

private:
    void UpWave() { ++wave; }
    void PlayerDie();
    void PlayerRespawn() { playerDead = false; }
    void send() const;

    float startTime = 0, lastCheckMonstersTime = 0;    // on the clock of gameTime()
    bool playerDead = false;
};

}
