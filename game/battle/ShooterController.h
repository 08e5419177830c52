#pragma once

#include "game/battle/RoundGameType.h"

namespace tess {

// Each player fights alone against all others until the time is over.
class ShooterController : public RoundGameType {
    COMPONENT(ShooterController, RoundGameType)

protected:
    void enabled() override;
    void update() override;

private:
    static void tellPlace();
    static void tellWinner();
};

}
