#pragma once

#include "game/battle/RoundGameType.h"

#include <optional>
#include <vector>

namespace tess {

// Base of the game types with teams.
class TeamControllerBase : public RoundGameType {
    COMPONENT(TeamControllerBase, RoundGameType)

public:
    List<Ref<Object>> respawnsRed, respawnsBlue, respawnsGreen, respawnsYellow;

    void Initialize() override;
    void BeginGame() override;    // lets players without a side choose one
    bool isAtExit(Pawn& leaving) const override;
    virtual void EnterGame(int team);    // creates this client's avatar; after the end, the player only watches
    // Players who choose at the same moment don't see each other's avatars yet. So each choice is a request that all clients
    // get in the same order, and a later request may lead to the other side.
    void askForSide(int team);
    void SideAsked(int player, int team);
    int DetectTeam() const;    // the team that this player would join
    // The first half of the players is distributed by turns. Later players join the smaller team, or
    // the weaker one of two equal teams.
    struct Member {
        std::optional<int> team;
        int rank = 0;
    };
    static int teamOf(size_t own, const std::vector<Member>& members, int rankStep);
    Vector3 findSpawnPos(int team) const;    // red or blue; other teams have no places of their own

protected:
    void enabled() override;
    void lateUpdate() override;
    void finish();                                          // ends the battle; the side with the most points wins
    static bool wins(const List<int>& scores, int team);    // true when the team alone has the most points

private:
    struct Request {
        int player = 0, team = 0;
        float time = 0;    // game time
    };
    std::vector<Request> requests_;    // of players whose avatars this client doesn't have yet
    std::optional<int> choice_;        // of this player
    Routine telling_;
    Routine tellChoice(int team);
    static void tellWinner();
    bool isFinished_ = false;
};

}
