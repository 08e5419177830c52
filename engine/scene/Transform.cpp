#include "engine/scene/Transform.h"

#include "engine/scene/Object.h"

namespace tess {

const Transform* Transform::parent() const {
    const Object* parent = object_.parent();
    return parent ? &parent->transform() : nullptr;
}

void Transform::setLocalPosition(Vector3 position) {
    if (position == localPosition_) return;
    localPosition_ = position;
    changed();
}

void Transform::setLocalRotation(Quaternion rotation) {
    if (rotation == localRotation_) return;
    localRotation_ = rotation;
    changed();
}

void Transform::setLocalScale(Vector3 scale) {
    if (scale == localScale_) return;
    localScale_ = scale;
    changed();
}

// When this is out of date, so is everything below, and all watchers know.
void Transform::changed() {
    if (!valid_) return;
    valid_ = false;
    for (size_t i = 0; i < watchers_.size(); ++i) watchers_[i]->poseChanged(object_);
    for (Object* child : object_.children()) child->transform().changed();
}

void Transform::validate() const {
    const Transform* above = parent();
    matrix_ = poseMatrix(localPosition_, localRotation_, localScale_);
    rotation_ = localRotation_;
    if (above) {
        matrix_ = above->matrix() * matrix_;
        rotation_ = above->rotation_ * localRotation_;
    }
    valid_ = true;
}

const Matrix4& Transform::matrix() const {
    if (!valid_) validate();
    return matrix_;
}

Quaternion Transform::rotation() const {
    if (!valid_) validate();
    return rotation_;
}

Vector3 Transform::scale() const {
    const Transform* above = parent();
    return above ? above->scale() * localScale_ : localScale_;
}

void Transform::setPosition(Vector3 position) {
    const Transform* above = parent();
    setLocalPosition(above ? above->pointToLocal(position) : position);
}

void Transform::setRotation(Quaternion rotation) {
    const Transform* above = parent();
    setLocalRotation(above ? glm::normalize(glm::inverse(above->rotation()) * rotation) : rotation);
}

void Transform::setPose(Vector3 position, Quaternion rotation) {
    setPosition(position);
    setRotation(rotation);
}

void Transform::lookAt(Vector3 point, Vector3 up) {
    if (point != position()) setRotation(lookRotation(point - position(), up));
}

}
