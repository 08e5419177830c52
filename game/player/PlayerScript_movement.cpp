#include "engine/animation/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Random.h"
#include "engine/graphics/Camera.h"
#include "engine/net/Realtime.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/core/packs.h"
#include "game/player/Conduct.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/weapons/attacks.h"
#include "game/world/WorldHolderScript.h"
#include "game/world/bottom.h"

#include <algorithm>

// The own avatar's way through a world of cubes; the rules are in movement.h.
namespace tess {

namespace {

using Kind = CardsParamObj::TypeBuffs;

constexpr float liftOfStep = 0.06f;    // metres in a frame that can't be a slope
constexpr float eyesFollow = 14;       // a second
constexpr float crouchSpeed = 6;       // metres a second

}

float PlayerScript::gravity() const { return Tess::BCS ? Tess::BCS->gravity : -15; }

CubePhys PlayerScript::cubeAt(float height) const {
    return Tess::WHS ? Tess::WHS->GetCubePhysType(transform().position() + up * height) : CubePhys::air;
}

// With the sprint of a card, an avatar runs faster than it sprints otherwise.
movement::Speeds PlayerScript::speeds() const {
    float strafe = playerConfig ? playerConfig->strafeSpeed : 4;
    return {runSpeed, std::max(runSpeed, sprintSpeed), strafe, config().walkSpeed, jumpSpeed};
}

void PlayerScript::move() {
    runSpeed = characterConf[isSlowed() ? Kind::SlowMoSpeed : Kind::AddSpeed];
    typePhys = cubeAt(0.5f);
    bool walks = typePhys == CubePhys::air || typePhys == CubePhys::solid;
    const bool stands = controller && glm::length(controller->velocity()) < 0.1f;
    if (walks || (stands && movement::slides(typePhys))) tryJump();
    Controls wishes = controls;
    if (typePhys == CubePhys::ledder && controls.forward && !controls.down) wishes.jump |= controller->flags().sides;
    moveDir = movement::steer({typePhys, grounded, paused, moveDir, stands, aimsGun()}, wishes, speeds(), gravity());
    if (typePhys == CubePhys::liftOn) moveDir += wayOffCeiling();
    constexpr float surface = 0.75f;    // metres above the feet
    const bool isAtSurface = typePhys == CubePhys::water && cubeAt(surface) == CubePhys::air;
    constexpr float bank = 1.1f, rim = 1.75f;    // metres above the feet; a rim is one cube above the water
    if (isAtSurface && !isAtShore(bank))
        moveDir.y = wishes.jump && !paused && isAtShore(rim) ? movement::leapOntoRim : std::min(moveDir.y, 0.f);
    setStance(walks ? getHeight() : config().height);

    currentTypePhysFloor = floorType();
    bool steps = std::abs(movement::forwardSpeed(controls, speeds())) > 0.1f ||
                 std::abs(movement::sideSpeed(controls, speeds())) > 0.1f;
    footsteps(steps && !dead && !isHide);
    if (paused) moveDir.x = moveDir.z = 0;
}

// The shaft of a lift can be one cube wide, hardly more than the avatar. A ceiling beside the shaft would hold an avatar that
// stands at the lift's edge, so the avatar slides to the middle of its cube.
Vector3 PlayerScript::wayOffCeiling() const {
    constexpr float slowest = 1, pull = 4;    // metres a second upwards, and metres a second for each metre
    if (!controller || controller->velocity().y > slowest) return Vector3(0);
    const Vector3 place = transform().position(), way = glm::round(place) - place;
    return transform().directionToLocal({way.x * pull, 0, way.z * pull});
}

// A swimmer floats at the surface, but keeps his speed at a bank, which lifts him out of the water, and jumps onto a rim. At a
// higher wall he would only bob.
bool PlayerScript::isAtShore(float highest) const {
    constexpr float near = 0.6f;    // metres ahead of the body
    const Vector3 way = transform().directionToWorld({moveDir.x, 0, moveDir.z});
    return controller->flags().sides &&
           !physics::raycast(transform().position() + up * highest, way, near, GameLayerMask::solid);
}

bool PlayerScript::canSprint() const {
    const WeaponParamsObj* weapon = currentWeaponParams();
    return !weapon || !weapon->heavy;
}

void PlayerScript::tryJump() {
    if (!controls.jump || isHide || nextJump > gameTime()) return;
    float pause = characterConf[Kind::JumpTime];
    const bool hasHold = grounded || movement::slides(typePhys);
    if (!movement::canJump(hasHold, controller->flags().sides, _jumpStep, pause)) return;
    moveDir.y = characterConf[Kind::AddJump];
    _jumpStep = hasHold ? 0 : _jumpStep + 1;
    nextJump = gameTime() + pause;
    grounded = false;
    leaps_ = true;
    if (animator) animator->setTrigger("IsJump");
}

// Sets the height of the capsule. The eyes follow within a moment.
void PlayerScript::setStance(float height) {
    if (!controller) return;
    controller->setHeight(height);
    controller->setCenter({0, height * 0.5f + controller->skinWidth, 0});
    if (!isOwn()) return;
    crouchOffset_ = moveTowards(crouchOffset_, config().height - height, crouchSpeed * frameTime());
    stepOffset_ *= 1 - clamp01(eyesFollow * frameTime());
    cameraComp->object().parent()->transform().setLocalPosition(_camPos - up * (crouchOffset_ + stepOffset_));
}

void PlayerScript::PhyUpdate() {
    if (isHide || isSeated || !controller) return;
    const Vector3 before = transform().position();
    const bool stood = grounded;
    const bool falls = typePhys == CubePhys::air || typePhys == CubePhys::solid;
    // Moves with the mean speed of the frame, so that a jump has the same height at any frame rate.
    Vector3 way = moveDir;
    if (falls && !grounded) way.y += 0.5f * gravity() * frameTime();
    MoveFlags flags = controller->move(transform().directionToWorld(way) * frameTime());
    grounded = flags.below || controller->isGrounded();
    const float rise = transform().position().y - before.y;
    if (stood && grounded && std::abs(rise) > liftOfStep) stepOffset_ += rise;
    if (falls && moveDir.y > 0 && rise < 0.5f * way.y * frameTime()) moveDir.y = 0;    // a ceiling

    if (transform().position().y < bottomOfTheWorld && !dead && gameTime() > nextFallReport_) {
        nextFallReport_ = gameTime() + 0.25f;
        hitByWorld(1000, WeaponType::Gravity);
    }
    typePhys = cubeAt(0.5f);
    if (typePhys != CubePhys::air && typePhys != CubePhys::solid) return;
    if (grounded) {
        int damage = movement::fallDamage(moveDir.y, saveFallVelocity, fallDamage, characterConf[Kind::FallProtection]);
        if (std::abs(moveDir.y) > saveFallVelocity) hitByWorld(damage, WeaponType::Air);
        moveDir.y = 0;
    }
    moveDir.y += gravity() * frameTime();
}

void PlayerScript::hitByWorld(int damage, int16_t cause) {
    auto hit = make<DamageMessage>();
    hit->damage = static_cast<int16_t>(std::min(damage, 32767));
    hit->weaponType = cause;
    hit->team = 10;
    hit->damagePos = transform().position();
    hit->damageDir = up;
    wounds->ApplyDamage(hit);
}

void PlayerScript::footsteps(bool walks) {
    if (!walks || currentTypePhysFloor == CubePhys::air || nextStepTime > gameTime()) return;
    StepSound();
    nextStepTime = gameTime() + stepDeltaTime * (controls.sprint ? 0.7f : 1);
}

void PlayerScript::StepSound() {
    if (!Tess::ASS4 || Tess::ASS4->footStep.empty()) return;
    if (!footStepSource) {
        footStepSource = object().add<AudioSource>();
        footStepSource->volume = 0.5f;
    }
    footStepSource->pitch = randomFloat(0.94f, 1.06f);
    footStepSource->play(anyOf(Tess::ASS4->footStep));
}

void PlayerScript::AEStopJump() { nextJump = gameTime(); }
void PlayerScript::AE_Up() { nextControl = gameTime(); }

void PlayerScript::touched(Collider& other) { other.object().root().send("OnTouch", Ref<PlayerScript>(*this)); }

// Slowing, freezing, teleporting

bool PlayerScript::isSlowed() const { return slowMoveDelay > gameTime(); }
void PlayerScript::slowDown(float seconds) { slowMoveDelay = gameTime() + seconds; }

void PlayerScript::SetSlowMove() {
    if (!isZombie()) slowDown(0.2f);
}

void PlayerScript::Freeze(const Asset<FreezeStruct>& freeze) {
    if (wounds->isProtected() || (freeze->team == team && !rules().traits().freezesMates)) return;
    view()->call("_Freeze", To::all, freeze->freezeTime);
}

void PlayerScript::_Freeze(float seconds, const CallInfo& info) {
    constexpr float longestFreeze = 10;
    if (!(seconds > 0 && seconds <= longestFreeze) || !Conduct::mayFreeze(*this, seconds, info)) return;
    if (runsHere()) {
        cancel("UnFreeze");    // of an earlier freeze
        invoke("UnFreeze", seconds);
    }
    freezed = true;
    moveDir = Vector3(0);
    rechargingWeapon = false;
}

void PlayerScript::UnFreeze() { view()->call("_UnFreeze", To::all); }
void PlayerScript::_UnFreeze(const CallInfo&) { freezed = false; }

// Other clients judge the way that an avatar has taken.

bool PlayerScript::hasJumped() {
    const Ref<Conduct> conduct = get<Conduct>();
    return conduct && conduct->hasJumped();
}

float PlayerScript::distanceFrom(Vector3 place) {
    const Ref<Conduct> conduct = get<Conduct>();
    return conduct ? conduct->distanceFrom(place) : Pawn::distanceFrom(place);
}

bool PlayerScript::takeLaunch(const std::string& projectile) {
    const Ref<Conduct> conduct = get<Conduct>();
    return !conduct || conduct->takeLaunch(projectile);
}

double PlayerScript::lateness() {
    const Ref<Conduct> conduct = get<Conduct>();
    return conduct ? conduct->lateness() : 0;
}

void PlayerScript::seeHealing(int health) { wounds->seeHealing(health); }

void PlayerScript::Teleport(Vector3 position) { view()->call("_Teleport", To::all, position); }

void PlayerScript::_Teleport(Vector3 position, const CallInfo&) {
    if (!isOnMap(position)) throw std::invalid_argument("a place outside of the map");
    transform().setPosition(position);
    correctPlayerPos = position;
    if (const Ref<Conduct> conduct = get<Conduct>()) conduct->wasMoved();
}

}
