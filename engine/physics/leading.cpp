#include "engine/physics/leading.h"

#include "engine/physics/RigidBody.h"

namespace tess {

namespace {

constexpr float correction = 4;    // a second
constexpr float tooFar = 3;        // metres; a copy that is farther off jumps to its place

}

void lead(RigidBody& copy, Vector3 place, Quaternion rotation, Vector3 velocity, Vector3 spin, float share) {
    if (glm::distance(copy.transform().position(), place) > tooFar) copy.transform().setPose(place, rotation);
    const Vector3 way = place - copy.transform().position();
    const Quaternion turn = rotation * glm::inverse(copy.transform().rotation());
    const Vector3 twist = std::copysign(2.f, turn.w) * Vector3(turn.x, turn.y, turn.z);    // radians, for small angles
    copy.setVelocity(lerp(copy.velocity(), velocity + way * correction, share));
    copy.setAngularVelocity(lerp(copy.angularVelocity(), spin + twist * correction, share));
}

}
