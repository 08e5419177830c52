#include "engine/base/Random.h"
#include "engine/graphics/Camera.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/Object.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/weapons/WeaponWorld.h"

// What the dead see, and those who only watch.
namespace tess {

void PlayerScript::DeadUpdate() {
    const Battle* battle = Tess::BCS.get();
    bool mayReturn =
        !onlooker && !escaped && (!battle || !battle->gameTypeController || battle->gameTypeController->canRespawn());
    // Among zombies the mode brings the dead back.
    if (mayReturn && gameTime() >= nextRespawnTime && !(battle && hasZombies(battle->gameType))) {
        Respawn();
        return;
    }
    grounded = false;
    if (paused) return;
    static const Name mouseX = "Mouse X", mouseY = "Mouse Y", fire1 = "Fire1";
    rotationX = repeat(transform().angles().y + TessInput::GetAxis(mouseX) * sensitivityX, 360);
    rotationY = std::clamp(rotationY + TessInput::GetAxis(mouseY) * sensitivityY, minimumY, maximumY);

    bool isStale = battle && _folow && _folow->lastUpdateTime + battle->updatePlayerTimeout < gameTime();
    if (TessInput::GetButtonDown(fire1) || (isStale && battle->gameMode == GameMode::teams)) {
        _folow = FindTeamMateToFollow();
        _deadMode = _folow ? 1 : 0;
        cameraComp->object().send("SetPosition", _folow && playerConfig ? playerConfig->thirdPersonOffset : Vector3(0));
        if (_folow) transform().setPosition(_folow->transform().position());
    } else if (_folow && _folow->dead) {
        _deadMode = 0;
    }
    Transform& mount = cameraComp->object().parent()->transform();
    if (_deadMode == 1 && _folow) {
        mount.setLocalRotation(noRotation);
        follow(*_folow);
    } else {
        mount.setLocalAngles({-rotationY, 0, 0});
        transform().setLocalAngles({0, rotationX, 0});
        moveDir = Vector3(0);
    }
}

void PlayerScript::follow(PlayerScript& other) {
    const Vector3 goal = other.transform().position();
    const Quaternion turn = other.transform().rotation();
    if (Vector3 way = goal - transform().position(); glm::length(way) > 1) transform().setPosition(goal - way * 0.9f);
    if (angleDifference(transform().angles().y, other.transform().angles().y) > 30) transform().setRotation(turn);
    float share = clamp01(frameTime() * (playerConfig ? playerConfig->folowSpeed : 10));
    transform().setPose(lerp(transform().position(), goal, share), nlerp(transform().rotation(), turn, share));
}

Ref<PlayerScript> PlayerScript::FindTeamMateToFollow() const {
    Ref<PlayerScript> found;
    if (!Tess::BCS) return found;
    for (const auto& row : Tess::BCS->playersInfo) {
        const Ref<PlayerScript>& other = row.ps;
        if (!other || other == *this || other->dead || other == _folow) continue;
        if (other->lastUpdateTime + Tess::BCS->updatePlayerTimeout < gameTime()) continue;
        found = other;
        if (randomFloat(0, 1) > 0.5f) break;
    }
    return found;
}

void PlayerScript::LukeExit() {
    if (isOwn() && !isZombie() && !dead && !onlooker) Spectator(true);
}

void PlayerScript::Spectator(bool hasEscaped) { view()->call("_spectatorActive", To::all, hasEscaped); }

void PlayerScript::_spectatorActive(bool hasEscaped, const CallInfo&) {
    onlooker = true;
    setStance(config().height);
    dead = true;
    escaped = hasEscaped;
    ChangeWeapon(-1, -2);
    BecomeDead();
    if (!runsHere()) {
        ShowName(false);
        return;
    }
    setAimMode(false);
    interSpectator = true;
    WeaponWorld::_ChangeMaterial(true);
    ToggleHud(false);
    _deadMode = 0;
    if (Tess::BCS) Tess::BCS->ShowNames(true);
}

}
