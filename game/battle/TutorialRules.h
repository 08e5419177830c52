#pragma once

#include "game/rules/GameTypeControllerBase.h"

namespace tess {

// The tutorial is an infection without rounds, in which nothing can go wrong: nobody hurts the player, and he never runs out of
// ammunition.
class TutorialRules : public GameTypeControllerBase {
    COMPONENT(TutorialRules, GameTypeControllerBase)

public:
    void BeginGame() override;
    SpawnPlace placeFor(int team) const override;    // the first one, since the way begins there
    bool spares(const DamageMessage&, int, int) const override { return true; }
    bool countsShots() const override { return false; }
};

}
