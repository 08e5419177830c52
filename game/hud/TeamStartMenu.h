#pragma once

#include "engine/base/List.h"
#include "engine/ui/Button.h"
#include "game/hud/ScoreBoard.h"
#include "game/hud/TeamShortList.h"
#include "game/ui/Tes2UI.h"

#include <array>
#include <optional>

namespace tess {

// Lets a player pick his side. A side with more players than the other one can't be picked, and while a side is empty, all
// newcomers go there: both buttons say so.
class TeamStartMenu : public Tes2MenuBase {
    COMPONENT(TeamStartMenu, Tes2MenuBase)

public:
    List<Ref<TeamShortList>> teams;
    Asset<Template> rowTemplate;
    Ref<Object> back, leave;    // buttons for players who change sides, and for players who have just joined

    // Numbers of players in this team, in the other one, in the room, and at most, and whether the player is in a team.
    struct Sides {
        int here = 0, there = 0, players = 0, maximum = 0;
        bool isOwn = false, isOthers = false;
    };
    static bool mayJoin(const Sides& sides);
    static std::optional<int> emptySide(int red, int blue);    // none when both or neither have players

    void OnJoinTeam();

protected:
    void enabled() override;
    void update() override;

private:
    std::array<PlayerRows, 2> rows_;
    std::optional<int> needed_;    // the side that newcomers go to
};

}
