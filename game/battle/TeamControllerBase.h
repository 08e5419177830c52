#pragma once

#include "game/battle/RoundGameType.h"

#include <optional>

namespace tess {

// A mode with teams.
class TeamControllerBase : public RoundGameType {
    COMPONENT(TeamControllerBase, RoundGameType)

public:
    List<Ref<Object>> respawnsRed, respawnsBlue, respawnsGreen, respawnsYellow;

    void Initialize() override;
    void BeginGame() override;           // who has no side yet picks one
    virtual void EnterGame(int team);    // makes the own avatar; when the time is over, it only looks on
    int DetectTeam() const;              // the one that the local player would join
    // Half of the players by turns; later ones go where fewer or weaker ones are.
    struct Member {
        std::optional<int> team;
        int rank = 0;
    };
    static int teamOf(size_t own, const std::vector<Member>& members, int rankStep);
    Vector3 findSpawnPos(int team) const;    // red or blue; others have no places of their own

protected:
    void enabled() override;
    void finish();                                          // ends the battle; the side in front has won
    static bool wins(const List<int>& scores, int team);    // alone in front
};

}
