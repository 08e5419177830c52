#pragma once

#include "game/ai/monsters/MonsterScript.h"

namespace tess {

// Leaps at whoever is close, and knows no friends.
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
