#include "engine/net/NetworkPose.h"

#include "engine/net/NetworkView.h"
#include "engine/scene/Object.h"

namespace tess {

void NetworkPose::describe(Describe<NetworkPose>& pose) { pose.field("rate", &NetworkPose::rate); }

void NetworkPose::created() {
    place_ = transform().position();
    turn_ = transform().rotation();
}

void NetworkPose::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) {
        stream.write(transform().position());
        stream.write(transform().rotation());
    } else {
        place_ = stream.read<Vector3>();
        turn_ = stream.read<Quaternion>();
    }
}

void NetworkPose::update() {
    if (get<NetworkView>()->isMine()) return;
    const float share = clamp01(frameTime() * rate);
    transform().setPose(lerp(transform().position(), place_, share), slerp(transform().rotation(), turn_, share));
}

}
