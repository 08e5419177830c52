#include "engine/graphics/Camera.h"
#include "engine/net/NetworkView.h"
#include "engine/scene/Object.h"
#include "game/player/Looks.h"
#include "game/player/PlayerEyes.h"
#include "game/player/PlayerScript.h"
#include "game/weapons/NetGrenadeScript.h"
#include "game/weapons/WeaponScript.h"

#include <algorithm>

// View direction, first and third person, flashes.
namespace tess {

void PlayerScript::look() {
    rotationX = repeat(rotationX + controls.turn.x, 360);
    rotationY = std::clamp(rotationY + controls.turn.y, minimumY, maximumY);
    _fpsSlowdown += Vector3(controls.turn.y, -controls.turn.x, 0) * fpsSlowdownMul;
    _fpsSlowdown *= 1 - clamp01(frameTime() * fpsReturnTime);
    if (!paused) transform().setLocalAngles({0, rotationX, 0});
    Object& mount = *cameraComp->object().parent();
    mount.transform().setLocalAngles({-rotationY, 0, 0});
    if (weaponGOScript) weaponGOScript->sway(_fpsSlowdown);
}

// First and third person

void PlayerScript::SetView(bool isThirdPerson) {
    view3face = isThirdPerson;
    looks->SetView(isThirdPerson);
    RedrawWeapon();
    if (!cameraComp) return;
    if (!isOwn())
        cameraComp->object().setActive(false);
    else
        cameraComp->object().send("SetPosition",
                                  isThirdPerson && playerConfig ? playerConfig->thirdPersonOffset : Vector3(0));
}

// Flashes

void PlayerScript::ApplyFlash(Vector3 position) { view()->call("_ApplyFlash", To::all, position); }

void PlayerScript::_ApplyFlash(Vector3 position, const CallInfo& info) {
    if (eyes && NetFlashScript::hasBlinded(transform().position(), position, info.sender)) eyes->blind(position);
}

}
