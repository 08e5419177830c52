#pragma once

#include "game/battle/RoundGameType.h"

namespace tess {

// Everybody for himself, until the time is over.
class ShooterController : public RoundGameType {
    COMPONENT(ShooterController, RoundGameType)

protected:
    void enabled() override;
    void update() override;

private:
    struct Standing {
        size_t place = 0;    // 0 is the first
        size_t players = 0;
    };
    Standing ownStanding() const;
    void tellPlace() const;
    Standing standing_;
};

}
