#pragma once

#include "engine/ui/Button.h"
#include "game/ui/SecondsTimer.h"

namespace tess {

class EndGameStats;

// Shows the gains of the last round, and the seconds until the next one.
class EndRoundMenu : public Component {
    COMPONENT(EndRoundMenu, Component)

public:
    Ref<Button> continueBtn;
    Ref<SecondsTimer> timer;
    Ref<Label> caption, gains;

    void EndRound(Asset<EndGameStats> stats, int endGameTime, const std::string& endGameCapture);
    void onContionue();

private:
    Asset<EndGameStats> _endGameStats;
};

}
