#include "game/player/movement.h"

#include "engine/net/Realtime.h"

#include <cmath>
#include <utility>

namespace tess::movement {

float forwardSpeed(const Controls& controls, const Speeds& speeds) {
    if (controls.forward) return controls.sprint ? speeds.sprint : speeds.run * controls.stick.y;
    return controls.backward ? speeds.run * controls.stick.y : 0;
}

float sideSpeed(const Controls& controls, const Speeds& speeds) {
    return controls.left || controls.right ? controls.stick.x * speeds.strafe : 0;
}

namespace {

Vector3 walk(const Body& body, const Controls& controls, const Speeds& speeds) {
    Vector3 way(sideSpeed(controls, speeds), 0, forwardSpeed(controls, speeds));
    if (body.aims && !controls.sprint) way = normalized(way) * speeds.walk * glm::length(controls.stick);
    if (controls.down) way = normalized(way) * speeds.walk;
    return {way.x, body.velocity.y, way.z};
}

constexpr float sinking = 1 / 3.f;    // seconds of falling that make the speed of a sinking body

// The vertical speed in water, on ladders and in lifts.
float climb(const Body& body, const Controls& controls, const Speeds& speeds, float gravity) {
    bool jumps = controls.jump && !body.paused;
    switch (body.matter) {
    case CubePhys::water:
        if (jumps) return speeds.climb * 0.6f;
        if (controls.down) return -speeds.climb * 0.6f;
        return body.grounded ? 0 : gravity * sinking;
    case CubePhys::ledder:
        if (jumps) return speeds.climb;
        return controls.down ? -speeds.climb * 0.6f : 0;
    default: return jumps ? speeds.climb + 5 : 5;
    }
}

}

Vector3 steer(const Body& body, const Controls& controls, const Speeds& speeds, float gravity) {
    switch (body.matter) {
    case CubePhys::air:
    case CubePhys::solid: return walk(body, controls, speeds);
    case CubePhys::water:
    case CubePhys::ledder:
    case CubePhys::liftOn:
        return {sideSpeed(controls, speeds) * 0.5f, climb(body, controls, speeds, gravity),
                forwardSpeed(controls, speeds) * 0.5f};
    default: return body.stands ? walk(body, controls, speeds) : body.velocity;
    }
}

bool slides(CubePhys matter) { return matter == CubePhys::ice || matter == CubePhys::lava; }

bool canJump(bool grounded, bool touchesWall, int jumpsInAir, float jumpTime) {
    int allowed = jumpTime < 1 ? 1 : 0;
    return grounded || (touchesWall && jumpsInAir < allowed);
}

int fallDamage(float landingSpeed, float safeSpeed, float damagePerSpeed, float protection) {
    float speed = std::abs(landingSpeed) - safeSpeed;
    if (speed <= 0) return 0;
    float damage = damagePerSpeed * speed;
    return static_cast<int>(damage - damage * protection);
}

Vector3 glide(Vector3 place, Vector3& told, Vector3 step, float frameTime) {
    constexpr float correction = 4;    // a second
    const Vector3 way = step + (told - place) * clamp01(correction * frameTime);
    told += step;
    return way;
}

void Heading::tell(float yaw) {
    const float turned = angleDifference(std::exchange(told_, yaw), yaw), before = std::exchange(turned_, turned);
    const float less = std::abs(before) < std::abs(turned) ? before : turned;
    speed_ = before * turned > 0 ? less * Realtime::streamsPerSecond : 0;
    yaw_ = yaw;
}

void Heading::correct(float yaw) {
    yaw_ = yaw;
    speed_ = 0;
}

Vector3 atMost(float speed, Vector3 velocity) {
    const float part = speed / std::max(glm::length(Vector2(velocity.x, velocity.z)), speed);
    return {velocity.x * part, velocity.y, velocity.z * part};
}

int inputCode(const Controls& controls) {
    return controls.forward | controls.backward << 1 | controls.left << 2 | controls.right << 3 | controls.jump << 4 |
           controls.fire << 5 | controls.sprint << 6 | controls.down << 7;
}

void takeInputCode(int code, Controls& controls) {
    controls.forward = code & 1;
    controls.backward = code & 2;
    controls.left = code & 4;
    controls.right = code & 8;
    controls.jump = code & 16;
    controls.sprint = code & 64;
    controls.down = code & 128;
}

}
