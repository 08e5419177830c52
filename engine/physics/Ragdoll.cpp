#include "engine/physics/Ragdoll.h"

#include "engine/base/Clock.h"
#include "engine/physics/Dynamics.h"
#include "engine/scene/Object.h"

#include <algorithm>

namespace tess {

void Ragdoll::describe(Describe<Ragdoll>& ragdoll) {
    ragdoll.property("ragdolled", &Ragdoll::ragdolled, &Ragdoll::setRagdolled).field("blendTime", &Ragdoll::blendTime);
}

void Ragdoll::setRagdolled(bool on) {
    if (on == ragdolled_) return;
    ragdolled_ = on;
    if (!owner()) return;
    auto poseOf = [](const RigidBody& body) {
        return Pose{body.transform().localPosition(), body.transform().localRotation()};
    };
    if (on && bones_.empty()) {    // else it falls again while it gets up
        for (const Ref<RigidBody>& body : object().getAllBelow<RigidBody>(true)) {
            if (body->owner() != owner()) bones_.push_back({body, poseOf(*body), {}});    // the figure's own body is no bone
        }
    }
    for (Bone& bone : bones_) {
        if (!bone.body) continue;
        bone.body->setKinematic(!on);
        bone.lying = poseOf(*bone.body);
    }
    blendEnd_ = gameTime() + blendTime;
}

// What the animation leaves alone goes back to where it was.
void Ragdoll::update() {
    if (!isGettingUp()) return;
    for (const Bone& bone : bones_) {
        if (!bone.body) continue;
        bone.body->transform().setLocalPosition(bone.standing.position);
        bone.body->transform().setLocalRotation(bone.standing.rotation);
    }
    if (gameTime() >= blendEnd_) bones_.clear();
}

// The animation has just posed the bones.
void Ragdoll::posed() {
    for (const Bone& bone : bones_) {
        if (!bone.body) continue;
        if (ragdolled_) {
            Dynamics::get().takePose(*bone.body);
            continue;
        }
        float part = 1 - (blendEnd_ - gameTime()) / std::max(blendTime, 1e-3f);
        Transform& pose = bone.body->transform();
        pose.setLocalPosition(lerp(bone.lying.position, pose.localPosition(), part));
        pose.setLocalRotation(slerp(bone.lying.rotation, pose.localRotation(), part));
    }
}

}
