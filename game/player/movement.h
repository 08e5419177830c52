#pragma once

#include "game/weapons/Controls.h"
#include "game/world/CubePhys.h"

// Rules for the movement of avatars, on plain values. Velocities are metres a second in the avatar's own frame: x right, y up,
// z forward.
namespace tess::movement {

struct Speeds {
    float run = 5, sprint = 10, strafe = 4;
    float walk = 4.6f;    // while crouching or aiming
    float climb = 6;      // in water, on ladders and in lifts
};

constexpr float fastest = 12;          // that an avatar can run, with any card
constexpr float leapOntoRim = 7.5f;    // upwards, of a swimmer at the edge of a basin

float forwardSpeed(const Controls& controls, const Speeds& speeds);
float sideSpeed(const Controls& controls, const Speeds& speeds);

struct Body {
    CubePhys matter = CubePhys::air;    // around the body
    bool grounded = false;
    bool paused = false;
    Vector3 velocity{0};
    bool stands = false;    // the last move led nowhere
    bool aims = false;
};

// Velocity for the next frame, without jumps and falling.
Vector3 steer(const Body& body, const Controls& controls, const Speeds& speeds, float gravity);

// On ice and in lava an avatar keeps the velocity it came with. Once it has stopped, it can walk and jump out.
bool slides(CubePhys matter);

// An avatar jumps from the ground, and once off a wall if its cards let it jump quickly.
bool canJump(bool grounded, bool touchesWall, int jumpsInAir, float jumpTime);

// Health that a landing costs.
int fallDamage(float landingSpeed, float safeSpeed, float damagePerSpeed, float protection);

// The way of a copy in a frame: the step that its streamed place `told` goes on, and a share of the distance between the two.
Vector3 glide(Vector3 place, Vector3& told, Vector3 step, float frameTime);

// The heading of an avatar as its copies extrapolate it. After two records with turns to the same side, a copy goes on turning.
class Heading {
public:
    void tell(float yaw);       // from a streamed record
    void correct(float yaw);    // from a call between two records
    void pass(float seconds) { yaw_ += speed_ * seconds; }
    float yaw() const { return yaw_; }

private:
    float yaw_ = 0, told_ = 0, turned_ = 0, speed_ = 0;    // degrees, and degrees a second
};

// The velocity with no more than that speed over the ground.
Vector3 atMost(float speed, Vector3 velocity);

// Held keys as one number for the other clients, which hear of the trigger by shots.
int inputCode(const Controls& controls);
void takeInputCode(int code, Controls& controls);

}
