#pragma once

#include "game/weapons/Controls.h"
#include "game/world/CubePhys.h"

// How an avatar moves: what its player wants, where its body is, and what comes of it. Velocities are metres a second in the
// avatar's own frame: x right, y up, z forward.
namespace tess::movement {

struct Speeds {
    float run = 5, sprint = 10, strafe = 4;
    float walk = 4.6f;    // crouched, and while aiming
    float climb = 6;      // in water, on ladders and lifts
};

float forwardSpeed(const Controls& controls, const Speeds& speeds);
float sideSpeed(const Controls& controls, const Speeds& speeds);

struct Body {
    CubePhys matter = CubePhys::air;    // that it is in
    bool grounded = false;
    bool paused = false;
    Vector3 velocity{0};
    bool stands = false;    // it hasn't come on
    bool aims = false;
};

// The velocity of the next frame. Jumps and what gravity does in the air are apart from it.
Vector3 steer(const Body& body, const Controls& controls, const Speeds& speeds, float gravity, float frameTime);

// Two jumps: from the ground, and once off a wall for those who can jump quickly.
bool canJump(bool grounded, bool touchesWall, int jumpsInAir, float jumpTime);

// Health that a landing costs.
int fallDamage(float landingSpeed, float safeSpeed, float damagePerSpeed, float protection);

// The way of somebody else's avatar in a frame: on with the velocity that was told last, while what its place was wrong by
// fades away. The told place goes along.
Vector3 glide(Vector3 place, Vector3& told, Vector3 velocity, float frameTime);

// Where the others think that somebody looks: whoever has turned the same way in two records goes on turning.
class Heading {
public:
    void tell(float yaw);       // by a record
    void correct(float yaw);    // between two of them
    void pass(float seconds) { yaw_ += speed_ * seconds; }
    float yaw() const { return yaw_; }

private:
    float yaw_ = 0, told_ = 0, turned_ = 0, speed_ = 0;    // degrees, and degrees a second
};

// What the others are told of the keys that are held and of the heading, in one number.
int inputCode(const Controls& controls);
int withHeading(int code, float yaw);
float headingIn(int code);

}
