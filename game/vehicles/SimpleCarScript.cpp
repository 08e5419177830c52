#include "game/vehicles/SimpleCarScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Wheel.h"
#include "engine/physics/leading.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/GameUtils.h"
#include "game/player/Conduct.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/player/places.h"
#include "game/referee/Way.h"
#include "game/weapons/ballistics.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace tess {

namespace {

constexpr Vector3 middle{0, 0.86f, 0};    // of its body
constexpr float creeps = 0.4f;            // metres a second
constexpr float fastest = 60;             // metres a second that copies believe
constexpr float tooFar = 3;               // metres that a copy doesn't glide
constexpr float rolls = 10;               // rounds a minute; above it, a car that rolls the other way brakes first

bool isOpenWay(Vector3 from, Vector3 to) {
    return from == to || !physics::raycast(from, to - from, glm::distance(from, to), GameLayerMask::solid);
}

bool isPossible(Vector3 value, float most) { return glm::length(value) <= most; }    // false for NaN, too

}

void CarWheel::describe(Describe<CarWheel>& wheel) {
    wheel.field("wheel", &CarWheel::wheel)
        .field("model", &CarWheel::model)
        .field("isWheelDriven", &CarWheel::isWheelDriven)
        .field("wheelMaxRotateAngle", &CarWheel::wheelMaxRotateAngle)
        .field("wheelBrakeTorque", &CarWheel::wheelBrakeTorque);
}

void SimpleCarScript::describe(Describe<SimpleCarScript>& car) {
    car.field("wheelsPhys", &SimpleCarScript::wheelsPhys)
        .field("motorTorque", &SimpleCarScript::motorTorque)
        .field("maxRPM", &SimpleCarScript::maxRPM)
        .field("frictionTorque", &SimpleCarScript::frictionTorque)
        .field("ruleGO", &SimpleCarScript::ruleGO)
        .field("ruleMaxAngle", &SimpleCarScript::ruleMaxAngle)
        .field("audioPitchKoeff", &SimpleCarScript::audioPitchKoeff)
        .field("meanRPM", &SimpleCarScript::meanRPM)
        .field("ruleRotate", &SimpleCarScript::ruleRotate)
        .remote("_NS", &SimpleCarScript::_NS, From::anyone);
}

void SimpleCarScript::created() {
    TransportScript::created();
    object().setName("Car");    // the next car of a battle has the same name as the last one
    body_ = get<RigidBody>();
    wheelsRotateAngle.resize(wheelsPhys.size());
    for (const CarWheel& wheel : wheelsPhys) grips_.push_back(wheel.wheel->grip);
    if (ruleGO) ruleGOInitRotate = ruleGO->transform().localAngles();
    newPosition = transform().position();
    newRotation = transform().rotation();
    freePosition_ = newPosition;
    freeRotation_ = newRotation;
    middle_ = transform().pointToWorld(middle);
}

// Driver

void SimpleCarScript::TransportDrive(int place) {
    if (place == 0) DriveCar();
    const Ref<PlayerScript> own = driverOf(place);
    // The view turns with the car.
    const float yaw = yawOf(transform().forward());
    own->rotationX = repeat(own->rotationX + angleDifference(lastYaw_, yaw), 360);
    lastYaw_ = yaw;
    if (place == 0) lookAhead();
}

void SimpleCarScript::DriveCar() {
    static const Name horizontal = "Horizontal", vertical = "Vertical";
    constexpr float idle = 0.1f;
    const float throttle = TessInput::GetAxis(vertical);
    if (std::abs(throttle) <= idle) {
        setWheels(0, 0);
        rest();
    } else if (throttle * meanRPM < -idle * rolls && std::abs(meanRPM) > rolls) {
        setWheels(0, 1);
    } else {
        setWheels(throttle > 0 ? 1 : -1, 0);
    }
    steer(TessInput::GetAxis(horizontal));
    slip(std::abs(throttle) > idle);
    const float direction = std::abs(throttle) > idle ? std::copysign(1.f, throttle) : 0;
    turnAbout(direction);
    hop(direction);
    getUp();
    knockOver();
}

// Monsters would stop it like walls, so its body meets none, and those in its way fall over.
void SimpleCarScript::knockOver() const {
    constexpr float quick = 4;                              // metres a second
    constexpr float side = 1.4f, high = 2, ahead = 2.2f;    // metres from its middle
    if (glm::length(body_->velocity()) < quick) return;
    for (const Ref<Pawn>& monster : Pawn::livingMonsters()) {
        const Vector3 off = glm::abs(transform().pointToLocal(monster->transform().position()));
        if (off.x > side || off.y > high || off.z > ahead || monster->isOnGround()) continue;
        auto hit = make<DamageMessage>();
        hit->damage = ballistics::bruise;
        hit->id_killer = localDriver()->onlineId;
        hit->team = localDriver()->team;
        hit->weaponType = WeaponType::Kick;
        hit->damagePos = monster->transform().position() + up;
        hit->damageDir = normalized(body_->velocity());
        monster->object().send("ApplyDamage", hit);
    }
}

void SimpleCarScript::setWheels(float throttle, float brake) {
    const float pull = std::max(0.f, 1 - std::abs(meanRPM) / maxRPM);
    for (const CarWheel& wheel : wheelsPhys) {
        wheel.wheel->motorTorque = wheel.isWheelDriven ? motorTorque * throttle * pull : 0;
        wheel.wheel->brakeTorque = brake > 0 ? wheel.wheelBrakeTorque * brake : throttle == 0 ? frictionTorque : 0;
    }
}

// Wheels that push in vain lose their hold, so the car slides past a post and along a wall.
void SimpleCarScript::slip(bool pushes) {
    constexpr float patience = 0.4f, standing = 0.8f;
    if (!pushes || glm::length(body_->velocity()) > standing) freeSince_ = gameTime();
    isHeld_ = gameTime() > freeSince_ + patience;
    setGrip(!isHeld_);
}

void SimpleCarScript::setGrip(bool full) {
    constexpr float slippery = 0.2f;
    for (size_t i = 0; i < wheelsPhys.size(); ++i) wheelsPhys[i].wheel->grip = grips_[i] * (full ? 1 : slippery);
}

// A car that has been wedged for two seconds jumps over the obstacle. A car that has come down into a low wall is lifted
// out, since it can't rise through the wall's top.
void SimpleCarScript::hop(float direction) {
    constexpr float patience = 2, rest = 0.7f;               // seconds
    constexpr float nook = 2, height = 5.4f, push = 3.5f;    // metres, metres a second
    constexpr float roofHeight = 1.5f, lift = 0.8f;
    const bool isFree = glm::distance(transform().position(), nook_) > nook;
    if (direction != 0) pushedAt_ = gameTime();
    if (isFree || gameTime() > pushedAt_ + rest) {
        if (isFree) nook_ = transform().position();
        triesSince_ = gameTime();
        hops_ = 0;
    } else if (direction != 0 && gameTime() > triesSince_ + patience && !standsBeforeCliff(direction)) {
        const Vector3 roof = transform().position() + up * roofHeight;
        if (hops_++ > 0 && !physics::raycast(roof, up, lift, GameLayerMask::solid))
            transform().setPosition(transform().position() + up * lift);
        body_->setVelocity(up * height + wayOut(direction) * push);
        triesSince_ = gameTime();
    }
}

// True before a wall that no jump leads over, while there is room to back out.
bool SimpleCarScript::standsBeforeCliff(float direction) const {
    constexpr float highestJump = 5, bonnet = 1, reach = 4;    // metres
    const Vector3 ahead = normalized(transform().forward() * Vector3(1, 0, 1)) * direction;
    return !isOpenWay(transform().position() + up * highestJump,
                      transform().position() + up * highestJump + ahead * reach) &&
           isOpenWay(transform().position() + up * bonnet, transform().position() + up * bonnet - ahead * reach);
}

// 1 when there is more room before its right half, and −1 for the left one.
float SimpleCarScript::openSide(float direction) const {
    constexpr float bumper = 0.86f, half = 0.9f, reach = 4;    // metres
    auto room = [&](float side) {
        const Vector3 corner = transform().pointToWorld({side * half, bumper, 0});
        const auto wall = physics::raycast(corner, transform().forward() * direction, reach, GameLayerMask::solid);
        return wall ? wall->distance : reach;
    };
    return (room(1) >= room(-1) ? 1.f : -1.f) * direction;
}

// The direction with the most room; the way ahead counts a little more than the way back.
Vector3 SimpleCarScript::wayOut(float direction) const {
    constexpr float farthest = 8, bonnet = 1, liking = 1.5f;    // metres
    Vector3 best = transform().forward() * direction;
    float most = 0;
    for (int turn = 0; turn < 360; turn += 45) {
        const Vector3 way =
            rotationAbout(up, static_cast<float>(turn)) * normalized(transform().forward() * Vector3(1, 0, 1));
        const auto wall = physics::raycast(transform().position() + up * bonnet, way, farthest, GameLayerMask::solid);
        const float room = (wall ? wall->distance : farthest) + liking * direction * glm::dot(way, transform().forward());
        if (room > most) {
            most = room;
            best = way;
        }
    }
    return best;
}

// At a walking pace the car turns on the spot, so nobody has to shunt. It turns away from an obstacle by itself.
void SimpleCarScript::turnAbout(float direction) {
    constexpr float walk = 4, quickness = 110;    // metres, degrees a second
    const float turn = isHeld_ && std::abs(ruleRotate) < 0.2f ? openSide(direction) : direction * ruleRotate;
    const float wanted = glm::radians(quickness) * turn;
    Vector3 spin = body_->angularVelocity();
    if (glm::length(body_->velocity()) > walk || std::abs(wanted) < 0.2f || spin.y / wanted >= 1) return;
    spin.y = wanted;
    body_->setAngularVelocity(spin);
}

// Fast cars turn less, or they would turn over.
void SimpleCarScript::steer(float wish) {
    constexpr float idle = 0.2f, quickness = 6;    // of the whole way in a second
    constexpr float halfLock = 13;                 // metres a second
    const float goal = std::abs(wish) > idle ? std::clamp(wish, -1.f, 1.f) : 0;
    ruleRotate = moveTowards(ruleRotate, goal, quickness * frameTime());
    const float speed = glm::length(body_->velocity()) / halfLock, lock = 1 / (1 + speed * speed);
    for (const CarWheel& wheel : wheelsPhys) wheel.wheel->steerAngle = wheel.wheelMaxRotateAngle * ruleRotate * lock;
}

// The player can look around. After a moment the view turns ahead again.
void SimpleCarScript::lookAhead() {
    constexpr float widest = 60, rest = 1, quickness = 3;
    PlayerScript& own = *localDriver();
    if (glm::length(own.controls.turn) > 0.05f) lookedAsideAt_ = gameTime();
    float aside = std::clamp(angleDifference(lastYaw_, own.rotationX), -widest, widest);
    if (gameTime() > lookedAsideAt_ + rest) {
        aside *= 1 - clamp01(quickness * frameTime());
        own.rotationY *= 1 - clamp01(quickness * frameTime());
    }
    own.rotationX = repeat(lastYaw_ + aside, 360);
}

// A car that has turned over is put on its wheels again.
void SimpleCarScript::getUp() {
    constexpr float patience = 1.5f, upright = 0.35f, lift = 0.8f;
    if (transform().up().y > upright || glm::length(body_->velocity()) > 1.5f) {
        lyingSince_ = gameTime();
    } else if (gameTime() > lyingSince_ + patience) {
        transform().setPose(transform().position() + up * lift, rotationAbout(up, yawOf(transform().forward())));
        body_->setVelocity(zero);
        body_->setAngularVelocity(zero);
        lyingSince_ = gameTime();
    }
}

// All riders

void SimpleCarScript::TransportUpdate(int) {
    lastYaw_ = yawOf(transform().forward());
    stayOutOfWalls();
    isMovedHere() ? moveHere() : follow();
    if (isMovedHere() && !localDriver()) {
        setGrip(true);
        if (!isDead) setWheels(0, 1);
        rest();
    }
    if (isDead) return;
    meanRPM = 0;
    for (const CarWheel& wheel : wheelsPhys) meanRPM += wheel.wheel->rpm() / static_cast<float>(wheelsPhys.size());
    turnWheels();
    if (Ref<AudioSource> engine = get<AudioSource>()) engine->pitch = 1 + audioPitchKoeff * std::abs(meanRPM) / maxRPM;
}

// Rocks are hollow: a car that is pushed through a face of theirs falls out of the world. So a car whose middle has passed a wall
// goes back to the last place where all of it was free.
void SimpleCarScript::stayOutOfWalls() {
    constexpr float longest = 4, step = 1;    // metres: a longer way in a frame is that of a car that was put elsewhere
    const Vector3 now = transform().pointToWorld(middle);
    const bool isBehindWall = glm::distance(middle_, now) < longest && !isOpenWay(middle_, now);
    if (isBehindWall && isMovedHere()) {
        transform().setPose(freePosition_, freeRotation_);
        body_->setVelocity(zero);
        body_->setAngularVelocity(zero);
    } else if (glm::distance(transform().position(), freePosition_) > step && isFree()) {
        freePosition_ = transform().position();
        freeRotation_ = transform().rotation();
    }
    middle_ = transform().pointToWorld(middle);
}

bool SimpleCarScript::isFree() const {
    constexpr float upright = 0.7f;
    constexpr std::array<Vector3, 4> corners{{{0.95f, 0, 1.7f}, {-0.95f, 0, 1.7f}, {0.95f, 0, -1.7f}, {-0.95f, 0, -1.7f}}};
    return transform().up().y > upright && std::ranges::all_of(corners, [&](Vector3 corner) {
               return isOpenWay(transform().pointToWorld(middle), transform().pointToWorld(middle + corner));
           });
}

// Brakes alone would let it creep away.
void SimpleCarScript::rest() {
    const bool stands =
        isDead || std::ranges::all_of(wheelsPhys, [](const CarWheel& wheel) { return wheel.wheel->isGrounded(); });
    if (!stands || glm::length(body_->velocity()) > creeps) restsSince_ = gameTime();
    if (gameTime() > restsSince_ + 0.5f && !body_->isAsleep()) body_->sleep();
}

void SimpleCarScript::turnWheels() {
    for (size_t i = 0; i < wheelsPhys.size(); ++i) {
        const Wheel& wheel = *wheelsPhys[i].wheel;
        wheelsRotateAngle[i] = repeat(wheelsRotateAngle[i] + wheel.rpm() * 6 * frameTime(), 360);
        Transform& model = wheelsPhys[i].model->transform();
        const Vector3 hub = transform().pointToLocal(wheel.contactPoint()) + up * wheel.radius;
        Vector3 place = model.localPosition();
        place.y = lerp(place.y, hub.y, clamp01(20 * frameTime()));    // steps come as jumps
        model.setLocalPosition(place);
        model.setLocalRotation(rotationAbout(up, wheel.steerAngle) * rotationAbout(right, wheelsRotateAngle[i]));
    }
    if (ruleGO) ruleGO->transform().setLocalAngles(ruleGOInitRotate + up * (ruleMaxAngle * ruleRotate));
}

void SimpleCarScript::NetSender() {
    const Wheel& first = *wheelsPhys[0].wheel;
    view().call("_NS", To::others, transform().position(), transform().rotation(), body_->velocity(),
                body_->angularVelocity(), first.motorTorque, first.brakeTorque, ruleRotate);
}

// A changed driver could tell a place in the ground or high above it, where no other player can hit his car.
bool SimpleCarScript::isInReach(Vector3 place) const {
    constexpr float highest = 12, falls = 0.5f;    // metres
    const bool hasGround = physics::raycast(place + up, -up, highest, GameLayerMask::solid).has_value();
    return !isBuried(place) && (hasGround || place.y < newPosition.y - falls);
}

// A changed driver could put the car anywhere, with everybody in it. After a stall, many messages arrive together.
bool SimpleCarScript::canReach(Vector3 place) {
    constexpr float throughWalls = 5, bonnet = 1, detour = 5;    // metres a second, metres
    const float way = glm::distance(place, newPosition);
    const bool isOpen = leadsTo(newPosition + up * bonnet, place + up * bonnet, way + detour, isFreeOfCubes);
    const float seconds = way / (isOpen ? fastest : throughWalls);
    const Ref<PlayerScript> driver = driverOf(0);
    const Ref<Conduct> conduct = driver ? driver->get<Conduct>() : nullptr;
    return seconds < gameTime() - toldAt_ || pace_.take(seconds, gameTime(), conduct ? conduct->lateness() : 0);
}

void SimpleCarScript::_NS(Vector3 position, Quaternion rotation, Vector3 velocity, Vector3 angularVelocity, float motor,
                          float brake, float rule, const CallInfo& info) {
    constexpr float widestWorld = 1000, quickestSpin = 30;
    if (!isMovedBy(info.sender) || !isPossible(position, widestWorld) || !isPossible(velocity, fastest) ||
        !isPossible(angularVelocity, quickestSpin) || !(std::abs(glm::length(rotation) - 1) < 0.01f) ||
        !(std::abs(rule) <= 1) || !isInReach(position) || !canReach(position))
        return;
    newPosition = position;
    newRotation = rotation;
    newVelocity = velocity;
    newSpin_ = angularVelocity;
    toldAt_ = gameTime();
    ruleRotate = rule;
    for (const CarWheel& wheel : wheelsPhys) {
        wheel.wheel->motorTorque = wheel.isWheelDriven ? std::clamp(motor, -motorTorque, motorTorque) : 0;
        wheel.wheel->brakeTorque = std::clamp(brake, 0.f, wheel.wheelBrakeTorque);
    }
}

// After a stall, the driver's last messages can arrive together with his exit, before the copy has followed them. So the next client
// that moves the car begins at the place that they tell. A driver's own client goes on from where he has left the car.
void SimpleCarScript::moveHere() {
    if (std::exchange(isLed_, false) && glm::distance(newPosition, transform().position()) > tooFar) {
        transform().setPose(newPosition, newRotation);
        body_->setVelocity(newVelocity);
    }
    newPosition = transform().position();
    newRotation = transform().rotation();
    newVelocity = body_->velocity();
    newSpin_ = body_->angularVelocity();
    toldAt_ = gameTime();
}

// A copy is led to the place where the car must be by now, so its wheels have to give way.
void SimpleCarScript::follow() {
    constexpr float longestGap = 0.5f, quickness = 10;    // seconds; a second
    isLed_ = true;
    if (glm::length(newVelocity) < creeps) return park();
    setGrip(false);
    const float age = std::min(gameTime() - toldAt_, longestGap), spin = glm::length(newSpin_);
    const Quaternion turn = spin > 0 ? rotationAbout(newSpin_ / spin, glm::degrees(spin * age)) : noRotation;
    lead(*body_, newPosition + newVelocity * age, turn * newRotation, newVelocity, newSpin_,
         clamp01(quickness * frameTime()));
}

// A standing copy glides to its place and sleeps there.
void SimpleCarScript::park() {
    const Vector3 off = newPosition - transform().position();
    if (glm::length(off) > 0.02f || angleBetween(newRotation * forward, transform().forward()) > 1) {
        const float share = glm::length(off) > tooFar ? 1 : clamp01(frameTime() * Realtime::streamsPerSecond);
        transform().setPose(transform().position() + off * share, slerp(transform().rotation(), newRotation, share));
    }
    if (!body_->isAsleep()) body_->sleep();
}

void AntiRollScript::describe(Describe<AntiRollScript>& bar) {
    bar.field("WheelL", &AntiRollScript::WheelL)
        .field("WheelR", &AntiRollScript::WheelR)
        .field("AntiRoll", &AntiRollScript::AntiRoll);
}

void AntiRollScript::fixedUpdate() {
    auto travel = [](const Wheel& wheel) {
        if (!wheel.isGrounded()) return 1.f;
        return (-wheel.transform().pointToLocal(wheel.contactPoint()).y - wheel.radius) / wheel.suspensionDistance;
    };
    const float force = (travel(*WheelL) - travel(*WheelR)) * AntiRoll;
    const Ref<RigidBody> body = get<RigidBody>();
    if (body->isAsleep()) return;
    if (WheelL->isGrounded()) body->addForceAt(WheelL->transform().up() * -force, WheelL->transform().position());
    if (WheelR->isGrounded()) body->addForceAt(WheelR->transform().up() * force, WheelR->transform().position());
}

}
