#pragma once

#include "game/battle/BattleControllerScript.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "tests/net/WithRealtime.h"
#include "tests/scene/SceneTest.h"

#include <deque>
#include <string>

namespace tess {

// A battle without frames of its own, so a test decides what happens in it.
class StillBattle : public WithRealtime, public SceneTest {
protected:
    StillBattle() {
        battle = object("Battle").add<BattleControllerScript>();
        battle->setEnabled(false);
    }

    // A new row in the table of players, with an avatar that stands still. `body` has what the avatar's parts look for.
    PlayerScript& avatar(const std::string& name, int team, Vector3 position = zero, Object* body = nullptr) {
        if (!body) body = &object(name);
        body->transform().setPosition(position);
        PlayerScript& player = body->add<PlayerScript>();
        player.setEnabled(false);
        player.playerName = name;
        player.team = team;
        auto& row = battle->playersInfo.emplace_back();
        row.ps = player;
        row.pp = members_.emplace_back(name);
        row.pp->avatar = player;
        return player;
    }

    Ref<BattleControllerScript> battle;

private:
    std::deque<NetworkPlayer> members_;
};

}
