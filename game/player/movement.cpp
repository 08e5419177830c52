#include "game/player/movement.h"

#include <cmath>

namespace tess::movement {

float forwardSpeed(const Wish& wish, const Speeds& speeds) {
    if (wish.forward) return wish.sprint ? speeds.sprint : speeds.run * wish.stick.y;
    return wish.backward ? speeds.run * wish.stick.y : 0;
}

float sideSpeed(const Wish& wish, const Speeds& speeds) {
    return wish.left || wish.right ? wish.stick.x * speeds.strafe : 0;
}

namespace {

Vector3 walk(const Body& body, const Wish& wish, const Speeds& speeds) {
    Vector3 way(sideSpeed(wish, speeds), 0, forwardSpeed(wish, speeds));
    if (wish.aims && !wish.sprint) way = normalized(way) * speeds.walk * glm::length(wish.stick);
    if (wish.down) way = normalized(way) * speeds.walk;
    return {way.x, body.velocity.y, way.z};
}

// Upwards, where there is no falling.
float climb(const Body& body, const Wish& wish, const Speeds& speeds, float gravity, float frameTime) {
    bool jumps = wish.jump && !body.paused;
    switch (body.matter) {
    case CubePhys::water:
        if (jumps) return speeds.climb * 0.6f;
        if (wish.down) return -speeds.climb * 0.6f;
        return body.grounded ? 0 : gravity * frameTime * 20;
    case CubePhys::ledder:
        if (jumps) return speeds.climb;
        return wish.down ? -speeds.climb * 0.6f : 0;
    default: return jumps ? speeds.climb + 5 : 5;
    }
}

}

Vector3 steer(const Body& body, const Wish& wish, const Speeds& speeds, float gravity, float frameTime) {
    switch (body.matter) {
    case CubePhys::air:
    case CubePhys::solid: return walk(body, wish, speeds);
    case CubePhys::water:
    case CubePhys::ledder:
    case CubePhys::liftOn:
        return {sideSpeed(wish, speeds) * 0.5f, climb(body, wish, speeds, gravity, frameTime),
                forwardSpeed(wish, speeds) * 0.5f};
    default: return body.stands ? walk(body, wish, speeds) : body.velocity;    // one slides on as one came
    }
}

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

Vector3 glide(Vector3 place, Vector3& told, Vector3 velocity, float frameTime) {
    constexpr float correction = 4;    // a second
    Vector3 step = velocity * frameTime;
    Vector3 way = step + (told - place) * clamp01(correction * frameTime);
    told += step;
    return way;
}

int inputCode(const Wish& wish, bool fire) {
    return wish.forward | wish.backward << 1 | wish.left << 2 | wish.right << 3 | wish.jump << 4 | fire << 5;
}

}
