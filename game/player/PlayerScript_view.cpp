#include "engine/animation/Animator.h"
#include "engine/base/Clock.h"
#include "engine/graphics/BlobShadow.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Renderer.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/DressScript.h"
#include "game/player/PlayerScript.h"
#include "game/player/SmoothFollow.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "game/weapons/WeaponScript.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

// Where an avatar looks, and what its player sees.
namespace tess {

namespace {

constexpr float blindness = 20;    // seconds that a flash lasts
constexpr LayerMask hidesTargets = 46337;
constexpr float targetHeight = 1;

bool seesPoint(const Camera& camera, Vector3 point) {
    Vector3 place = camera.toViewport(point);
    return place.z > 0 && place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
}

}

Ray PlayerScript::getCamRay(bool offset) const {
    const Transform& eyes = cameraComp->transform();
    Vector3 ahead = eyes.forward();
    return {eyes.position() - (offset ? 0.5f : 0) * ahead, ahead};
}

Ref<Object> PlayerScript::leftHandTransform() const { return animator ? animator->bone(Bone::leftHand) : nullptr; }

void PlayerScript::look() {
    if (!paused) transform().setLocalAngles({0, rotationX, 0});
    Object& mount = *cameraComp->object().parent();
    mount.transform().setLocalAngles({-rotationY, 0, 0});
    if (weaponGOScript) weaponGOScript->transform().setLocalAngles(_fpsSlowdown);
}

// Aiming

const WeaponParamsObj* PlayerScript::currentWeaponParams() const {
    if (!Tess::IS || currentWeapon < 0 || static_cast<size_t>(currentWeapon) >= Tess::IS->weaponParams.size())
        return nullptr;
    return Tess::IS->weaponParams[currentWeapon].get();
}

void PlayerScript::setAimMode(bool on) {
    if (on == _aimMode) return;
    const WeaponParamsObj* weapon = currentWeaponParams();
    _aimMode = on;
    _sniperMode = on && weapon && weapon->sniper;
    if (!on)
        zoom_value = fieldOfView;
    else if (_sniperMode)
        zoom_value = fieldOfViewZoom;
    else if (!weapon || weapon->UsingBullets != 0)
        zoom_value = fieldOfViewAim;
    if (weaponGOScript) {
        weaponGOScript->Aim(on);
        weaponGOScript->HideWeapon(_sniperMode);
    }
    DrawAims();
}

void PlayerScript::DrawAims() {}

bool PlayerScript::helpsAim() const {
    const WeaponParamsObj* weapon = currentWeaponParams();
    bool isWanted = Tess::OH && Tess::OH->autofire && weapon && weapon->autoFire && (!weapon->sniper || _aimMode);
    return isWanted && !aimsByMouse_ && !paused && Tess::BCS;
}

float PlayerScript::reachOfHelp() const {
    return std::min(_aimMode ? config().autoFireDistAim : config().autoFireDist, currentWeaponParams()->Distance);
}

// Pulls the trigger while an enemy is in the middle of the view.
void PlayerScript::autoFire() {
    if (!helpsAim()) return;
    const Ray ray = getCamRay(true);
    auto seen = physics::raycast(ray.origin, ray.direction, reachOfHelp(), GameLayerMask::all);
    if (!seen) return;
    Ref<Pawn> pawn = seen->collider->object().getInParents<Pawn>();
    if (!pawn || pawn->dead) return;
    bool isMate = Tess::BCS->gameMode != GameMode::shooter && pawn->getTeam() == team;
    controlFire1 = !isMate;
}

// Draws the view towards the nearest enemy that is almost in it.
void PlayerScript::autoAim() {
    if (!helpsAim()) return;
    const float reach = reachOfHelp();
    const Ray ray = getCamRay(true);
    float nearest = reach;
    Vector3 way(0);
    for (const auto& row : Tess::BCS->playersInfo) {
        if (!row.ps || row.ps == *this || row.ps->dead || row.ps->isHide) continue;
        if (Tess::BCS->gameMode != GameMode::shooter && row.ps->getTeam() == team) continue;
        Vector3 to = row.ps->transform().position() + up * targetHeight - ray.origin;
        float distance = glm::length(to);
        if (distance > nearest || angleBetween(ray.direction, to) >= config().autoaimAngle) continue;
        if (physics::raycast(ray.origin, to, std::max(0.f, distance - 1), hidesTargets)) continue;
        nearest = distance;
        way = to;
    }
    if (way == Vector3(0)) return;
    Vector3 now = anglesOf(lookRotation(ray.direction)), wanted = anglesOf(lookRotation(way));
    rotationX += angleDifference(now.y, wanted.y) * frameTime() * config().autoaimForce;
    rotationY -= angleDifference(now.x, wanted.x) * frameTime() * config().autoaimForce;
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

void PlayerScript::_ApplyFlash(Vector3 position, const CallInfo&) {
    if (cameraComp && seesPoint(*cameraComp, position)) _flashTime = gameTime() + blindness;
}

std::vector<PlayerScript::Veil> PlayerScript::veils() const {
    static const Asset<Texture> white = plainTexture({255, 255, 255, 255});
    Ref<AssetsScript3> pack = Tess::ASS3;
    const Asset<Texture> edges = pack && pack->darkness ? pack->darkness : white;
    std::vector<Veil> veils;
    if (isUnderwater())
        veils.push_back({pack && pack->underWaterTex ? pack->underWaterTex : white, {waterColor.r, waterColor.g, waterColor.b, 0.35f}});
    if (_flashTime > gameTime()) veils.push_back({white, {1, 1, 1, (_flashTime - gameTime()) / blindness}});
    if (isZombie()) veils.push_back({edges, {0, 0.15f, 0, 0.4f}});
    if (float pain = clamp01(painAlpha); pain > 0.02f && (dead || !paused)) veils.push_back({edges, {0.8f, 0.03f, 0.03f, 0.6f * pain}});
    if (freezed) veils.push_back({edges, {0, 0, 1, 0.2f}});
    return veils;
}

// With its back to a wall the camera comes so near that it would look into the head.
void PlayerScript::hideBeforeCamera() {
    if (!cameraComp || !skin) return;
    const bool shown = glm::length(cameraComp->transform().localPosition()) > 0.8f;
    if (skin->isEnabled() == shown) return;
    skin->setEnabled(shown);
    if (weaponObjHand) weaponObjHand->setActive(shown);
    if (dressScript_) dressScript_->SetView(shown);
}

void PlayerScript::turnNameplate() {
    if (!textGO || !textGO->isActive() || !Tess::BCS || !Tess::BCS->ps) return;
    textGO->transform().setRotation(Tess::BCS->ps->cameraComp->transform().rotation());
}

// The air has the colour of the water while the eyes are in it.
void PlayerScript::lateUpdate() {
    if (!isOwn()) turnNameplate();
    if (isOwn() && view3face && !dead) hideBeforeCamera();
    if (!isOwn() || !Tess::WHS || !cameraComp) return;
    CubePhys matter = Tess::WHS->GetCubePhysType(cameraComp->transform().position());
    if (matter == currentCubeType) return;
    bool was = isUnderwater();
    currentCubeType = matter;
    if (was == isUnderwater()) return;
    Environment& air = Environment::current();
    if (isUnderwater()) defaultAir_ = {air.fog, air.fogColor, air.fogDensity};
    air.fog = isUnderwater() || defaultAir_.fog;
    air.fogColor = isUnderwater() ? waterColor : defaultAir_.color;
    air.fogDensity = isUnderwater() ? 0.08f : defaultAir_.density;
}

// Clothes

int PlayerScript::wearer() const {
    if (isZombie()) return wearer::zombies;
    const bool hasSide = Tess::BCS && Tess::BCS->gameMode == GameMode::teams && !hasZombies(Tess::BCS->gameType);
    if (hasSide && (team == 0 || team == 1)) return wearer::dyed + team;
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
