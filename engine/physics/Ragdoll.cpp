#include "engine/physics/Ragdoll.h"

#include "engine/base/Clock.h"
#include "engine/graphics/BodyRenderer.h"
#include "engine/physics/BodyJoint.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Dynamics.h"
#include "engine/scene/Object.h"

#include <algorithm>
#include <stdexcept>

namespace tess {

namespace {

constexpr float density = 200;          // kilograms in a cubic metre of a figure
constexpr Vector3 loose{35, 20, 30};    // degrees that a bone turns either way

}

void Ragdoll::describe(Describe<Ragdoll>& ragdoll) {
    ragdoll.property("ragdolled", &Ragdoll::ragdolled, &Ragdoll::setRagdolled).field("blendTime", &Ragdoll::blendTime);
}

void Ragdoll::created() {
    Ref<BodyRenderer> figure = get<BodyRenderer>();
    if (!figure || !figure->model()) return;
    for (const Model::Joint& joint : figure->model()->joints()) {
        Ref<Object> bone = figure->bone(joint.name);
        if (!bone) throw std::logic_error("the BodyRenderer with the bones has to stand before it");
        if (bone->get<RigidBody>()) continue;
        BoxCollider& box = bone->add<BoxCollider>();
        box.setCenter(joint.bounds.center - joint.at);
        box.setSize(joint.bounds.size);
        RigidBody& body = bone->add<RigidBody>();
        body.setKinematic(true);
        body.setMass(joint.bounds.size.x * joint.bounds.size.y * joint.bounds.size.z * density);
        body.setDrag(0.3f);
        if (joint.parent < 0) continue;
        BodyJoint& tie = bone->add<BodyJoint>();
        tie.low = -loose;
        tie.high = loose;
    }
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

// Parts that the animation doesn't move go back to their places.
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
            Dynamics::get().show(*bone.body);
            continue;
        }
        float part = 1 - (blendEnd_ - gameTime()) / std::max(blendTime, 1e-3f);
        Transform& pose = bone.body->transform();
        pose.setLocalPosition(lerp(bone.lying.position, pose.localPosition(), part));
        pose.setLocalRotation(slerp(bone.lying.rotation, pose.localRotation(), part));
    }
}

}
