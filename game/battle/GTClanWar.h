#pragma once

#include "game/battle/TeamShooterController.h"

namespace tess {

// A team battle of two clans. It begins when both teams are full.
class GTClanWar : public TeamShooterController {
    COMPONENT(GTClanWar, TeamShooterController)

public:
    int nnplayers = 1;    // players in a team
    List<int> clanids() const { return _clanids; }

    void Initialize() override;
    void BeginGame() override;
    void stream(ViewStream& stream, const CallInfo& info) override;
    void playerLeft(NetworkPlayer& player) override;
    bool waitsForMaster() const override { return !_started && isFull(); }
    bool mayRestart() override { return !_started && wasFull(); }

protected:
    void UpdateHUD() override;
    void UpdateTick() override;
    Routine _EndRoundAndRestart() override;

private:
    bool isFull() const;
    bool wasFull();    // a moment ago
    Routine _BeginGame();
    void readClans();
    void findOpponents();
    void publish(int firstClan, int secondClan) const;

    List<int> _clanids{0, 0};    // clans of red and blue; 0 while any clan may join
    bool _started = false;
    bool hasHeard_ = false;    // the master has told whether the war has begun, since this client came or came back
    float fullAt_ = -100;      // game time
};

}
