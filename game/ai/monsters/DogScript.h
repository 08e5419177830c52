#pragma once

#include "game/ai/monsters/MonsterScript.h"

namespace tess {

// A dog. It leaps at its prey from a few metres.
class DogScript : public MonsterScript {
    COMPONENT(DogScript, MonsterScript)

public:
    float distToJumpHit = 4;    // metres

protected:
    void UpdateMonsterAttack() override;
    void Think() override;
    bool isPrey(const Pawn&) const override { return true; }

private:
    void _JumpAttack(const CallInfo& info);
    void leap();
};

}
