#include "engine/animation/Animator.h"
#include "engine/graphics/BlobShadow.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/net/NetworkView.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/player/DressScript.h"
#include "game/player/PlayerEyes.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "game/weapons/NetGrenadeScript.h"
#include "game/weapons/WeaponScript.h"

#include <algorithm>

// Where an avatar looks, and what its player sees.
namespace tess {

Ref<Object> PlayerScript::leftHandTransform() const { return animator ? animator->bone(Bone::leftHand) : nullptr; }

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
    bool shown = isThirdPerson && !dead && !isHide;
    if (skin) skin->setEnabled(shown);
    if (Ref<BlobShadow> shadow = get<BlobShadow>()) shadow->setEnabled(!dead && !isHide);
    if (bones) bones->setActive(shown);
    if (weaponObjHand) weaponObjHand->setActive(isThirdPerson);
    if (dressScript_) dressScript_->SetView(isThirdPerson);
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
    if (eyes && NetFlashScript::isNear(transform().position(), position, info.sender)) eyes->blind(position);
}

void PlayerScript::lateUpdate() {
    if (!isOwn()) turnNameplate();
}

void PlayerScript::turnNameplate() {
    if (!textGO || !textGO->isActive() || !Tess::BCS || !Tess::BCS->ps) return;
    textGO->transform().setRotation(Tess::BCS->ps->cameraComp->transform().rotation());
}

// Clothes

int PlayerScript::wearer() const {
    if (isZombie()) return wearer::zombies;
    if (rules().traits().choosesSides && (team == 0 || team == 1)) return wearer::dyed + team;
    return Tess::IS ? Tess::IS->wearerOf(playerSkin, person) : wearer::people;
}

void PlayerScript::PlayerDressSkin(int newSkin, const std::string& clothes, bool always) {
    if (isDressed_ && !always && newSkin == playerSkin && clothes == playerClothes) return;
    isDressed_ = true;
    playerSkin = newSkin;
    playerClothes = clothes;
    if (!dressScript_) dressScript_ = get<DressScript>();
    if (!dressScript_) return;
    dressScript_->DressSkin(std::to_string(playerSkin) + ';' + std::to_string(wearer()) + ';' + playerClothes);
    if (weaponGOScript) weaponGOScript->DressSkin(playerSkin, wearer());
    dressScript_->SetView(view3face);
}

}
