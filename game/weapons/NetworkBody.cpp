#include "game/weapons/NetworkBody.h"

#include "engine/base/Clock.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/leading.h"
#include "engine/scene/Object.h"

#include <utility>

namespace tess {

void NetworkBody::describe(Describe<NetworkBody>&) {}

// A guided missile is moved from place to place, and its RigidBody knows no velocity.
void NetworkBody::update() {
    const Vector3 way = transform().position() - std::exchange(place_, transform().position());
    if (frameTime() > 0) velocity_ = way / frameTime();
}

void NetworkBody::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) {
        stream.write(transform().position());
        stream.write(transform().rotation());
        stream.write(velocity_);
        return;
    }
    constexpr float widestWorld = 10'000, fastest = 200;
    const Vector3 place = stream.read<Vector3>();
    const Quaternion rotation = stream.read<Quaternion>();
    const Vector3 velocity = stream.read<Vector3>();
    const bool isSound =
        glm::length(place) < widestWorld && glm::length(velocity) < fastest && std::abs(glm::length(rotation) - 1) < 0.01f;
    if (!isSound) throw WrongKind("a body that can't be in the world");
    told_ = place;
    constexpr float still = 0.05f;    // metres a second
    if (glm::length(velocity) >= still) return lead(*get<RigidBody>(), place, rotation, velocity, zero);
    transform().setPose(place, rotation);    // friction holds a lying copy against the pushes of lead()
    get<RigidBody>()->setVelocity(zero);
}

}
