#pragma once

#include "game/battle/TeamControllerBase.h"

namespace tess {

// Red fights against blue until one side has enough points or the time is over.
class TeamShooterController : public TeamControllerBase {
    COMPONENT(TeamShooterController, TeamControllerBase)

public:
    static constexpr int enough = 250;
    int enoughPoints() const override { return enough; }

    void EnterGame(int team) override;
    void TeamKillOther(int team, int score) override;

protected:
    void update() override { UpdateTick(); }
    virtual void UpdateHUD();
    virtual void UpdateTick();
};

}
