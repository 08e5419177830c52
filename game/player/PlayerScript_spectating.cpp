#include "engine/net/NetworkView.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/Object.h"
#include "game/core/Tess.h"
#include "game/player/Claims.h"
#include "game/player/Looks.h"
#include "game/player/PlayerEyes.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/weapons/WeaponWorld.h"

// Dead avatars, and avatars of players who only watch.
namespace tess {

void PlayerScript::DeadUpdate() {
    if (!onlooker && !escaped && gameTime() >= nextRespawnTime) {
        const std::optional<int> next = rules().teamOfNextLife(*this);
        if (next == team) return Respawn();
        if (next) return SendSetTeam(*next, true, false, false, false);
    }
    grounded = false;
    if (eyes) eyes->watch();
}

void PlayerScript::LukeExit() {
    if (isPlayedHere() && !isZombie() && !dead && !onlooker) Spectator(true);
}

void PlayerScript::Spectator(bool hasEscaped) { view()->call("_spectatorActive", To::all, hasEscaped); }

void PlayerScript::_spectatorActive(bool hasEscaped, const CallInfo&) {
    onlooker = true;
    setStance(config().height);
    dead = true;
    escaped = hasEscaped && claims->mayEscape();
    ChangeWeapon(-1, -2);
    looks->BecomeDead();
    if (!isOwn()) {
        looks->ShowName(false);
        return;
    }
    setAimMode(false);
    interSpectator = true;
    WeaponWorld::_ChangeMaterial(true);
    tellBattle(&BattleListener::fightShown, false);
    if (eyes) eyes->stopFollowing();    // none yet when the player joins between two rounds
    if (Tess::BCS) Tess::BCS->ShowNames(true);
}

}
