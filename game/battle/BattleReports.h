#pragma once

#include "engine/net/RealtimeListener.h"
#include "game/rules/BattleListener.h"

namespace tess {

// Tells the game server how this battle runs on this device: the frame rate, and a room that the relay has closed.
class BattleReports : public BattleListener, public RealtimeListener {
    COMPONENT(BattleReports, BattleListener)

protected:
    void created() override;
    void destroyed() override;
    void battleBegan() override;
    void connectionFailed(int cause) override;

private:
    void FPSStats();
};

}
