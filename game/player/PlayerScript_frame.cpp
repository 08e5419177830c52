#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/Object.h"
#include "engine/ui/events.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/GameLayer.h"
#include "game/core/GameUtils.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/hud/HUDChat.h"
#include "game/hud/UIHUD.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/weapons/WeaponWorld.h"
#include "game/world/ItemPropsScript.h"
#include "game/world/WorldHolderScript.h"

// What happens in each frame: the own avatar follows its player, all others follow what is told of them.
namespace tess {

namespace {

constexpr float usualSensitivity = 10;
constexpr float reachOfItems = 3, reachOfVehicles = 2;
constexpr int vehicleLayer = 15;

}

void PlayerScript::update() {
    painAlpha = std::max(0.f, painAlpha - 0.2f * frameTime());
    regenerate();
    if (isOwn())
        LocalUpdate();
    else
        followStream();
    updateFieldOfView();
}

void PlayerScript::regenerate() {
    if (dead || !isZombie() || nextTimeRegen > gameTime() || health >= maxHealth) return;
    nextTimeRegen = gameTime() + (bot ? deltaRegenBot : deltaRegen);
    AddHealth(1, 0);
}

void PlayerScript::updateFieldOfView() {
    if (!cameraComp) return;
    float& angle = cameraComp->fieldOfView;
    angle = std::abs(angle - zoom_value) >= 0.1f ? lerp(angle, zoom_value, frameTime() * 10) : zoom_value;
}

void PlayerScript::animate(CubePhys floor) {
    if (!animator) return;
    static const Name jump = "Jump", speed = "Speed", x = "X", z = "Z", y = "Y", crouch = "Crouch";
    const bool stands = floor == CubePhys::solid || floor == CubePhys::ledder;
    animator->setFloat(jump, grounded ? 0 : moveDir.y);
    animator->setFloat(y, rotationY * config().thirdPersonYMul);
    animator->setBool(crouch, controlDown && stands);
    Vector3 way = stands && !dead ? Vector3(moveDir.x, 0, moveDir.z) : Vector3(0);
    animator->setFloat(speed, glm::length(way));
    animator->setFloat(x, way.x);
    animator->setFloat(z, way.z);
}

// A copy. It goes on with the speed it was last told, and what that was wrong by fades away.

void PlayerScript::followStream() {
    constexpr float rate = Realtime::streamsPerSecond;
    const CubePhys floor = floorType();
    if (!dead && !isHide) {
        animate(floor);
        setStance(getHeight());
    }
    if (runsHere() && !bot) return;
    if (glm::distance(transform().position(), correctPlayerPos) > (playerConfig ? playerConfig->teleportDist : 2))
        transform().setPosition(correctPlayerPos);
    if (bot)
        transform().setPosition(lerp(transform().position(), correctPlayerPos, rate * frameTime()));
    else
        extrapolate(floor);
    transform().setRotation(slerp(transform().rotation(), correctPlayerRot, rate * 2 * frameTime()));
}

void PlayerScript::extrapolate(CubePhys floor) {
    constexpr float window = 2.f / Realtime::streamsPerSecond;
    footsteps(!dead && glm::length(Vector2(moveDir.x, moveDir.z)) > 0.4f);
    currentTypePhysFloor = floor;
    if (grounded)
        moveDir.y = 0;
    else if (floor == CubePhys::air)
        moveDir.y += gravity() * frameTime();

    float age = gameTime() - lastUpdateTime;
    if (age >= window) return;
    Vector3 way =
        movement::glide(transform().position(), correctPlayerPos, transform().directionToWorld(moveDir), frameTime());
    Vector3 target = transform().position() + way;
    float worldSize = Tess::WHS ? static_cast<float>(Tess::WHS->sizeX + Tess::WHS->sizeY + Tess::WHS->sizeZ) : 0;
    if (glm::length(way) > 2 * runSpeed || (worldSize > 0 && glm::length(target) > worldSize)) {
        Ghetto();
        return;
    }
    if (!dead && controller && age >= window / 4) {
        controller->move(way);
        grounded = controller->isGrounded();
    } else {
        transform().setPosition(target);
    }
}

void PlayerScript::Ghetto() {
    if (bot && runsHere()) return;
    correctPlayerPos = {0, -32768, 0};
    transform().setPosition(correctPlayerPos);
}

// The keys of a copy's player, as soon as they change.
void PlayerScript::_RcvInput(int code, const CallInfo&) {
    controlForward = code & 1;
    controlBackward = code & 2;
    controlLeft = code & 4;
    controlRight = code & 8;
    controlJump = code & 16;
    float strafe = playerConfig ? playerConfig->strafeSpeed : 4;
    float ahead = controlForward ? runSpeed : controlBackward ? -runSpeed : 0;
    float aside = controlLeft ? -strafe : controlRight ? strafe : 0;
    if (grounded && controlJump && animator) animator->setTrigger("IsJump");
    moveDir = {aside, moveDir.y, ahead};
}

// The own avatar

void PlayerScript::LocalUpdate() {
    if (Tess::OH && Tess::BCS && Tess::BCS->gameProcess == Battle::GameProcess::game)
        Tess::BCS->hud->setVisible(!Tess::OH->emptyScreen && !Tess::OH->isMenu());
    if (!dead || paused) {
        controlLeft = controlRight = controlForward = controlBackward = controlJump = controlDown = controlFire1 =
            controlFire1Down = false;
        if (!paused && nextControl <= gameTime()) PlayerInput();
        if (_touchWeapon && Tess::BCS) Tess::BCS->hud->ActivityMessage(Localize::BCS_touch_pickup);
        PlayerReact();
        updateReload();
        PhyUpdate();
    } else {
        DeadUpdate();
    }
}

void PlayerScript::PlayerInput() {
    float sensitivity = Tess::GPS ? Tess::GPS->mouseSens : usualSensitivity;
    sensitivityX = sensitivity * (_aimMode ? config().sensitivityAim : 1);
    sensitivityY = sensitivityX * config().sensitivityY;
    static const Name mouseX = "Mouse X", mouseY = "Mouse Y", fire1 = "Fire1", fire3 = "Fire3", horizontal = "Horizontal",
                      vertical = "Vertical", jump = "Jump", down = "Down", lookPlayers = "LookPlayers";
    Vector2 turn(TessInput::GetAxis(mouseX), TessInput::GetAxis(mouseY));
    rotationX = repeat(rotationX + turn.x * sensitivityX, 360);
    rotationY = std::clamp(rotationY + turn.y * sensitivityY, minimumY, maximumY);
    _fpsSlowdown += Vector3(turn.y, -turn.x, 0) * fpsSlowdownMul;
    _fpsSlowdown *= 1 - clamp01(frameTime() * fpsReturnTime);

    if (input::mouseMotion() != Vector2(0) && input::mouseCaptured()) aimsByMouse_ = true;
    if (!input::touches().empty()) aimsByMouse_ = false;

    if (Tess::BCS && Tess::BCS->hud->chat->isChat) {
        controlFire1 = TessInput::GetAxis(fire1) != 0;
        return;
    }
    if (Tess::BCS && !ui::isTyping()) {
        // Phones have a button of its own for it.
        if (input::pressed(Key::Return)) Tess::BCS->hud->chat->Begin(false);
        if (input::pressed(Key::T) && Tess::BCS->gameMode == GameMode::teams) Tess::BCS->hud->chat->Begin(true);
    }

    if (!isHide) {
        const WeaponParamsObj* weapon = currentWeaponParams();
        _sprint = (TessInput::GetAxis(fire3) != 0 || TessInput::isStickOverRim()) && !(weapon && weapon->heavy);
        analogMove = {TessInput::GetAxis(horizontal), TessInput::GetAxis(vertical)};
        controlForward = analogMove.y > 0.02f;
        controlBackward = analogMove.y < -0.02f;
        controlRight = !_sprint && analogMove.x > 0.02f;
        controlLeft = !_sprint && analogMove.x < -0.02f;
    } else {
        analogMove = Vector2(0);
    }
    constexpr Key slotKeys[] = {Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4,
                                Key::Digit5, Key::Digit6, Key::Q,      Key::Digit8};
    for (int slot = 0; slot < 8; ++slot) {
        if (TessInput::GetKeyDown(slotKeys[slot])) ChoseFastInventar(slot);
    }
    if (Tess::BCS && TessInput::GetKeyDown(Key::C)) Tess::BCS->hud->ShowWeaponsSelect();
    if (float notches = input::wheel(); notches != 0) ChoseFastInventarWheel(notches > 0 ? -1 : 1);
    if (TessInput::GetKeyDown(Key::Mouse1) && currentWeapon >= 0 && !rechargingWeapon) setAimMode(!_aimMode);
    controlFire1 = !_sprint && TessInput::GetAxis(fire1) != 0;
    controlFire1Down = TessInput::GetButtonDown(fire1);
    controlJump = TessInput::GetButton(jump);
    controlDown = TessInput::GetButton(down);
    abilityLookPlayers = TessInput::GetButton(lookPlayers);

    if (TessInput::GetKeyDown(Key::E)) PickupItemTrigger();

    int code = movement::inputCode(wish(), controlFire1);
    if (code == _lastInputCode) return;
    _lastInputCode = code;
    if (Ref<NetworkView> network = view()) network->call("_RcvInput", To::others, code);
}

void PlayerScript::PlayerReact() {
    autoAim();
    look();
    if (freezed) return;
    move();
    animate(currentTypePhysFloor);
    if (onlyMove || (Tess::OH && Tess::OH->isMenu())) return;
    use();
    autoFire();
    updateAim();
    fire();
    if (TessInput::GetKeyDown(Key::R)) ReloadGun();
}

// The use key: what the player looks at, when it is near. Fingers have the same button for a weapon at their feet.
void PlayerScript::use() {
    if (!TessInput::GetKeyDown(Key::F) || isHide) return;
    const Ray ray = getCamRay(true);
    const auto seen = physics::raycast(ray.origin, ray.direction, reachOfItems, GameLayerMask::all);
    if (!seen || !activate(*seen)) PickupItemTrigger();
}

bool PlayerScript::activate(const RayHit& seen) {
    Object& found = seen.collider->object();
    if (!_aimMode && seen.distance < reachOfVehicles && found.root().layer() == vehicleLayer) {
        found.root().send("TryToDrive", onlineId);
        return true;
    }
    Ref<Object> item = GameUtils::FindLayerRecursively(found, GameLayer::Item);
    Ref<ItemPropsScript> properties = item ? item->getInParents<ItemPropsScript>() : nullptr;
    const bool isForMe = properties && (properties->canActivate || (properties->canUp && !isZombie()));
    if (isForMe) item->send("Activate", Ref<PlayerScript>(*this));
    return isForMe;
}

void PlayerScript::ToggleHud(bool on) {
    if (Tess::BCS) Tess::BCS->hud->ToggleFight(on);
}

}
