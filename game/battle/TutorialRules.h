#pragma once

#include "game/rules/GameTypeControllerBase.h"

namespace tess {

// The rules of the tutorial: an infection without rounds, in which the player can't be hurt and never runs out of
// ammunition.
class TutorialRules : public GameTypeControllerBase {
    COMPONENT(TutorialRules, GameTypeControllerBase)

public:
    void BeginGame() override;
    SpawnPlace placeFor(int team) const override;    // always the first place, where the tutorial begins
    bool spares(const DamageMessage&, int, int) const override { return true; }
    bool countsShots() const override { return false; }
};

}
