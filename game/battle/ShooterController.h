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
    struct Standing {
        size_t place = 0;    // 0 is the first place
        size_t players = 0;
    };
    Standing ownStanding() const;
    void tellPlace() const;
    Standing standing_;
};

}
