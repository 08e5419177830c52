#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/Object.h"
#include "game/catalogue/CharacterParamsObj.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/player/footing.h"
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

    if (gameTime() - lastUpdateTime >= window) return;
    heading_.pass(frameTime());
    correctPlayerRot = rotationFromAngles({0, heading_.yaw(), 0});
    const Vector3 step = footing::step(correctPlayerPos, correctPlayerRot * moveDir * frameTime(), grounded);
    const Vector3 way = movement::glide(transform().position(), correctPlayerPos, step, frameTime());
    const Vector3 target = transform().position() + way;
    const float worldSize = Tess::WHS ? static_cast<float>(Tess::WHS->sizeX + Tess::WHS->sizeY + Tess::WHS->sizeZ) : 0;
    if (glm::length(way) > 2 * runSpeed || (worldSize > 0 && glm::length(target) > worldSize))
        Ghetto();
    else
        transform().setPosition(target);
}

void PlayerScript::Ghetto() {
    if (bot && runsHere()) return;
    correctPlayerPos = {0, -32768, 0};
    transform().setPosition(correctPlayerPos);
}

// The owner's client sends changed keys and the heading at once.
void PlayerScript::_RcvInput(int code, const CallInfo&) {
    controls.forward = code & 1;
    controls.backward = code & 2;
    controls.left = code & 4;
    controls.right = code & 8;
    controls.jump = code & 16;
    controls.sprint = code & 64;
    heading_.correct(movement::headingIn(code));
    const int changed = std::exchange(_lastInputCode, code) ^ code;
    const CharacterParamsObj* character = characterParams();
    const size_t form = isZombie() ? 0 : 1;
    auto usual = [&](List<float> CharacterParamsObj::* speeds, float otherwise) {
        return character && form < (character->*speeds).size() ? (character->*speeds)[form] : otherwise;
    };
    if (grounded && changed & code & 16) {
        if (animator) animator->setTrigger("IsJump");
        moveDir.y = usual(&CharacterParamsObj::jump, jumpSpeed);
        grounded = false;
    }
    if (!(changed & (15 | 64))) return;    // the copy keeps its speed
    const float run = usual(&CharacterParamsObj::speed, runSpeed) * (controls.sprint ? movement::sprintFactor : 1);
    const float strafe = playerConfig ? playerConfig->strafeSpeed : 4;
    const float ahead = controls.forward ? run : controls.backward ? -run : 0;
    const float aside = controls.left ? -strafe : controls.right ? strafe : 0;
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

// Tells changed keys at once, and a turn that copies can't foresee within a moment: a flick of the view costs two calls.
void PlayerScript::tellInput() {
    constexpr float flick = 30, pause = 0.1f;    // degrees, seconds
    const int code = movement::inputCode(controls);
    heading_.pass(frameTime());
    const bool flicks = gameTime() >= nextTurnCall_ && std::abs(angleDifference(heading_.yaw(), rotationX)) > flick;
    if (code == std::exchange(_lastInputCode, code) && !flicks) return;
    nextTurnCall_ = gameTime() + pause;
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
