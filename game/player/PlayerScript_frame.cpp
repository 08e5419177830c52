#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/Object.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/weapons/Mind.h"
#include "game/world/WorldHolderScript.h"

// A frame of an avatar. One with a Mind on this client obeys its Controls; a copy follows its stream.
namespace tess {

void PlayerScript::update() {
    if (isPlayedHere())
        LocalUpdate();
    else
        followStream();
    updateFieldOfView();
}

void PlayerScript::updateFieldOfView() {
    if (!cameraComp) return;
    float& angle = cameraComp->fieldOfView;
    angle = std::abs(angle - zoom_value) >= 0.1f ? lerp(angle, zoom_value, frameTime() * 10) : zoom_value;
}

void PlayerScript::animate(CubePhys floor) {
    if (!animator) return;
    static const Name jump = "Jump", speed = "Speed", x = "X", z = "Z", y = "Y", crouch = "Crouch", sit = "Sit";
    const bool stands = floor == CubePhys::solid || floor == CubePhys::ledder;
    animator->setFloat(jump, grounded ? 0 : moveDir.y);
    animator->setFloat(y, rotationY * config().thirdPersonYMul);
    animator->setBool(crouch, controls.down && stands);
    animator->setBool(sit, isSeated);
    Vector3 way = stands && !dead ? Vector3(moveDir.x, 0, moveDir.z) : Vector3(0);
    animator->setFloat(speed, glm::length(way));
    animator->setFloat(x, way.x);
    animator->setFloat(z, way.z);
}

// Copies extrapolate the last streamed velocity and blend the position error out.

void PlayerScript::followStream() {
    constexpr float rate = Realtime::streamsPerSecond;
    const CubePhys floor = isSeated ? CubePhys::solid : floorType();
    if (isSeated) moveDir = Vector3(0);
    if (!dead && !isHide) {
        animate(floor);
        setStance(getHeight());
    }
    if (runsHere() || isSeated) return;
    if (glm::distance(transform().position(), correctPlayerPos) > (playerConfig ? playerConfig->teleportDist : 2))
        transform().setPosition(correctPlayerPos);
    extrapolate(floor);
    transform().setRotation(slerp(transform().rotation(), correctPlayerRot, rate * 2 * frameTime()));
}

void PlayerScript::extrapolate(CubePhys floor) {
    constexpr float window = 2.f / Realtime::streamsPerSecond;
    footsteps(!dead && glm::length(Vector2(moveDir.x, moveDir.z)) > 0.4f);
    currentTypePhysFloor = floor;
    const bool flies = !grounded && cubeAt(0.5f) == CubePhys::air;
    if (grounded)
        moveDir.y = 0;
    else if (flies)
        moveDir.y += gravity() * frameTime();

    float age = gameTime() - lastUpdateTime;
    if (age >= window) return;
    heading_.pass(frameTime());
    correctPlayerRot = rotationFromAngles({0, heading_.yaw(), 0});
    Vector3 way = movement::glide(transform().position(), correctPlayerPos, correctPlayerRot * moveDir, frameTime());
    Vector3 target = transform().position() + way;
    float worldSize = Tess::WHS ? static_cast<float>(Tess::WHS->sizeX + Tess::WHS->sizeY + Tess::WHS->sizeZ) : 0;
    if (glm::length(way) > 2 * runSpeed || (worldSize > 0 && glm::length(target) > worldSize)) {
        Ghetto();
        return;
    }
    if (!dead && controller && (age >= window / 4 || way.y < 0)) {
        controller->move(way);
        grounded = controller->isGrounded();
        if (flies && grounded) correctPlayerPos.y = transform().position().y;    // it has landed
    } else {
        transform().setPosition(target);
    }
}

void PlayerScript::Ghetto() {
    if (bot && runsHere()) return;
    correctPlayerPos = {0, -32768, 0};
    transform().setPosition(correctPlayerPos);
}

// The keys of a copy's player, as soon as they change, and where he looks.
void PlayerScript::_RcvInput(int code, const CallInfo&) {
    controls.forward = code & 1;
    controls.backward = code & 2;
    controls.left = code & 4;
    controls.right = code & 8;
    controls.jump = code & 16;
    heading_.correct(movement::headingIn(code));
    const int changed = std::exchange(_lastInputCode, code) ^ code;
    if (grounded && changed & code & 16) {
        if (animator) animator->setTrigger("IsJump");
        moveDir.y = jumpSpeed;
        grounded = false;
    }
    if (!(changed & 15)) return;    // he goes on as fast as he was
    float strafe = playerConfig ? playerConfig->strafeSpeed : 4;
    float ahead = controls.forward ? runSpeed : controls.backward ? -runSpeed : 0;
    float aside = controls.left ? -strafe : controls.right ? strafe : 0;
    moveDir = {aside, moveDir.y, ahead};
}

// The own avatar and the bots of this client

void PlayerScript::LocalUpdate() {
    controls = {};
    if (mind && !paused && nextControl <= gameTime()) mind->think(controls);
    if (dead && !paused) {
        DeadUpdate();
        return;
    }
    tellInput();
    PlayerReact();
    updateReload();
    PhyUpdate();
}

// Also a turn that nobody could foresee.
void PlayerScript::tellInput() {
    constexpr float flick = 30;    // degrees
    const int code = movement::inputCode(controls);
    heading_.pass(frameTime());
    const bool flicks = std::abs(angleDifference(heading_.yaw(), rotationX)) > flick;
    if (code == std::exchange(_lastInputCode, code) && !flicks) return;
    heading_.correct(rotationX);
    if (Ref<NetworkView> network = view()) network->call("_RcvInput", To::others, movement::withHeading(code, rotationX));
}

void PlayerScript::PlayerReact() {
    look();
    if (isSeated) return animate(CubePhys::solid);
    if (freezed) return;
    move();
    animate(currentTypePhysFloor);
    if (onlyMove || (isOwn() && Tess::OH && Tess::OH->isMenu())) return;
    updateAim();
    fire();
}

}
