#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/Object.h"
#include "game/catalogue/CharacterParamsObj.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/player/avatarRecord.h"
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
    constexpr float quickness = 16;    // share of the missing turn in a second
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
    transform().setRotation(slerp(transform().rotation(), correctPlayerRot, clamp01(quickness * frameTime())));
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

// The owner's client sends changed keys with the heading and the velocity at once.
void PlayerScript::_RcvInput(int code, float yaw, Vector3 velocity, const CallInfo&) {
    if (!std::isfinite(yaw) || !isSound(velocity)) throw std::invalid_argument("a velocity that nobody can have");
    movement::takeInputCode(code, controls);
    heading_.correct(yaw);
    constexpr float push = 1;    // metres a second more than a fall allows
    const bool flies = cubeAt(0.5f) == CubePhys::air, jumps = flies && velocity.y > moveDir.y + push;
    if (jumps && animator) animator->setTrigger("IsJump");
    grounded &= !jumps;
    moveDir = movement::atMost(movement::fastest, {velocity.x, jumps || !flies ? velocity.y : moveDir.y, velocity.z});
}

// The own avatar and the bots of this client

void PlayerScript::LocalUpdate() {
    controls = {};
    if (mind && !paused && nextControl <= gameTime()) mind->think(controls);
    if (dead && !paused) {
        DeadUpdate();
        return;
    }
    PlayerReact();
    tellInput();
    updateReload();
    PhyUpdate();
}

// Copies can't foresee another key, a jump, another speed or a quick turn, so they are told at once: a flick of the view costs
// two calls.
void PlayerScript::tellInput() {
    constexpr float flick = 30, change = 0.5f, pause = 0.1f;    // degrees, metres a second, seconds
    const int code = movement::inputCode(controls);
    heading_.pass(frameTime());
    const bool falls = typePhys == CubePhys::air || typePhys == CubePhys::solid;
    const Vector3 velocity(moveDir.x, falls ? 0 : moveDir.y, moveDir.z);
    const bool isUnforeseen =
        std::abs(angleDifference(heading_.yaw(), rotationX)) > flick || glm::distance(velocity, toldVelocity_) > change;
    const bool isNews = leaps_ || code != _lastInputCode;
    if (!isNews && (!isUnforeseen || gameTime() < nextInputCall_)) return;
    nextInputCall_ = gameTime() + pause;
    leaps_ = false;
    _lastInputCode = code;
    heading_.correct(rotationX);
    toldVelocity_ = velocity;
    if (Ref<NetworkView> network = view()) network->call("_RcvInput", To::others, code, rotationX, moveDir);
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
