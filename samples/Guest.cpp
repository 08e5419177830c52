/*
 * Moves a networked figure in two ways. The owner's instance reads input and writes its pose and
 * pace to the stream; the other instances read those records and glide towards them. Both then
 * feed the same pace to the animator.
 */
#include "samples/Guest.h"

#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/scene/Object.h"

namespace tess::samples {

void Guest::describe(Describe<Guest>& guest) {
    guest.field("speed", &Guest::speed)
        .field("name", &Guest::name)
        .field("jumps", &Guest::jumps)
        .method("Jump", &Guest::Jump)
        .remote("_Jump", &Guest::_Jump, From::anyone);
}

void Guest::start() {
    // Until the first record arrives, a copy glides to where it already stands.
    heardPosition_ = transform().position();
    name->text = get<NetworkView>()->player()->properties["name"].as<std::string>("?");
}

void Guest::update() {
    if (get<NetworkView>()->isMine())
        walk();
    else
        follow();
    get<Animator>()->setFloat("Z", pace_);
    get<Animator>()->setFloat("Speed", std::abs(pace_));
    name->transform().setRotation(noRotation);    // towards the camera of the scene
}

void Guest::walk() {
    transform().turn({0, input::axis("Horizontal") * 140 * frameTime(), 0});
    pace_ = input::axis("Vertical") * speed;
    transform().setPosition(transform().position() + transform().forward() * pace_ * frameTime());
    if (input::pressed("Jump")) Jump();
}

// Records come four times a second, so a copy glides to the newest one until the next.
void Guest::follow() {
    // At 60 frames a second this covers 8/60, about 13 percent, of the remaining way per frame;
    // the clamp keeps a long frame from overshooting.
    float part = clamp01(Realtime::streamsPerSecond * 2 * frameTime());
    transform().setPose(lerp(transform().position(), heardPosition_, part),
                        slerp(transform().rotation(), heardRotation_, part));
}

void Guest::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) {
        stream.write(transform().position());
        stream.write(transform().rotation());
        stream.write(pace_);
    } else {
        // Must read in the order in which the other branch writes.
        heardPosition_ = stream.read<Vector3>();
        heardRotation_ = stream.read<Quaternion>();
        pace_ = stream.read<float>();
    }
}

// Only sends the call; the count and the animation change in _Jump(), wherever it arrives.
void Guest::Jump() { get<NetworkView>()->call("_Jump", To::all); }

void Guest::_Jump(const CallInfo&) {
    ++jumps;
    get<Animator>()->setTrigger("IsJump");
}

}
