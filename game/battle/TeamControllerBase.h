#pragma once

#include "game/battle/RoundGameType.h"

namespace tess {

// A mode with teams.
class TeamControllerBase : public RoundGameType {
    COMPONENT(TeamControllerBase, RoundGameType)

public:
    List<Ref<Object>> respawnsRed, respawnsBlue, respawnsGreen, respawnsYellow;

    void Initialize() override;
    void BeginGame() override;
    virtual void EnterGame(int team);        // makes the own avatar
    int DetectTeam() const;                  // the one that the local player would join
    Vector3 findSpawnPos(int team) const;    // red or blue; others have no places of their own
};

}
