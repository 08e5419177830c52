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
    void countPlace() const;
};

}
