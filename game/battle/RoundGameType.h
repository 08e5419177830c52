#pragma once

#include "game/rules/GameTypeControllerBase.h"

namespace tess {

// A game type that is played in rounds.
class RoundGameType : public GameTypeControllerBase {
    COMPONENT(RoundGameType, GameTypeControllerBase)

public:
    void EndGame(bool win);
    void EndRoundAndRestart();

protected:
    virtual Routine _EndRoundAndRestart();
};

}
