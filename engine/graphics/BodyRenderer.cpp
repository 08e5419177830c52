/*
 * Draws one model with a pose for each joint, taken from the objects that serve as bones. Setting
 * the model or the bones only stores them until created() has run; from then on each change calls
 * findBones(), which fills joints_ in the order of the model's joints. bounds() and collect() rely
 * on that shared order.
 */
#include "engine/graphics/BodyRenderer.h"

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Material.h"
#include "engine/scene/Object.h"

#include <glm/gtc/matrix_transform.hpp>

namespace tess {

void BodyRenderer::describe(Describe<BodyRenderer>& renderer) {
    renderer.property("model", &BodyRenderer::model, &BodyRenderer::setModel)
        .property("bones", &BodyRenderer::bones, &BodyRenderer::setBones);
}

void BodyRenderer::setModel(Asset<Model> model) {
    model_ = std::move(model);
    joints_.clear();
    if (isMade_) findBones();
}

void BodyRenderer::setBones(Ref<Object> bones) {
    bones_ = bones;
    joints_.clear();
    if (isMade_) findBones();
}

void BodyRenderer::created() {
    isMade_ = true;
    findBones();
}

void BodyRenderer::findBones() {
    if (!model_) return;
    if (!bones_) bones_ = object().find("bones");
    if (!bones_) bones_ = object().addChild("bones");
    joints_.clear();
    for (const Model::Joint& joint : model_->joints()) {
        Ref<Object> found = bones_->findBelow(joint.name);
        if (!found) {
            // Joints must come after their parents in the model, because the parent's bone is read
            // from the part of joints_ that is already filled.
            Object& parent = joint.parent < 0 ? *bones_ : *joints_[joint.parent];
            Vector3 from = joint.parent < 0 ? zero : model_->joints()[joint.parent].at;
            found = parent.addChild(joint.name);
            // A local position is relative to the parent, so the bone gets the difference: a joint
            // at height 1.5 under one at 1 is put 0.5 above it.
            found->transform().setLocalPosition(joint.at - from);
        }
        joints_.push_back(found);
    }
}

Ref<Object> BodyRenderer::bone(std::string_view name) const { return bones_ ? bones_->findBelow(name) : Ref<Object>(); }

Bounds BodyRenderer::bounds() const {
    Bounds whole{transform().position(), Vector3(0)};
    if (!model_) return whole;
    if (!model_->boxes.empty()) {
        const Bounds still = transformed(model_->bounds(), transform().matrix());
        whole = whole.with(still.min()).with(still.max());
    }
    for (size_t i = 0; i < joints_.size(); ++i) {
        const Model::Joint& joint = model_->joints()[i];
        if (!joints_[i]) continue;
        // The box is shifted so that the joint is its origin, because the bone's matrix turns it
        // around that point.
        Bounds part = transformed({joint.bounds.center - joint.at, joint.bounds.size}, joints_[i]->transform().matrix());
        whole = whole.with(part.min()).with(part.max());
    }
    return whole;
}

void BodyRenderer::collect(DrawList& list) const {
    if (!model_) return;
    // Pose 0 is the object itself, and joint i has pose i + 1.
    poses_.assign(1, transform().matrix());
    for (size_t i = 0; i < joints_.size(); ++i) {
        const Matrix4& pose = joints_[i] ? joints_[i]->transform().matrix() : poses_[0];
        // The joint's place in the model is taken off first, so that the part turns around its
        // joint.
        poses_.push_back(glm::translate(pose, -model_->joints()[i].at));
    }
    list.add(*model_, usedMaterial(), poses_);
}

}
