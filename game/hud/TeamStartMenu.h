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
// newcomers go there: both buttons say so. It stays open until the player has an avatar.
class TeamStartMenu : public Tes2MenuBase {
    COMPONENT(TeamStartMenu, Tes2MenuBase)

public:
    List<Ref<TeamShortList>> teams;
    Asset<Template> rowTemplate;
    Ref<Object> back, leave;    // buttons for players who change sides, and for players who have just joined

    void OnJoinTeam();

protected:
    void enabled() override;
    void update() override;

private:
    std::array<PlayerRows, 2> rows_;
    std::optional<int> needed_;    // the side that newcomers go to
    bool hadAvatar_ = false;
};

}
