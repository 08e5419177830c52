#include "engine/assets/Bundle.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Shape.h"
#include "engine/physics/SphereCollider.h"

#include <algorithm>

namespace tess {

namespace {

float largest(Vector3 v) { return std::max({std::abs(v.x), std::abs(v.y), std::abs(v.z)}); }

}

void BoxCollider::describe(Describe<BoxCollider>& box) {
    box.property("center", &BoxCollider::center, &BoxCollider::setCenter)
        .property("size", &BoxCollider::size, &BoxCollider::setSize);
}

void BoxCollider::setCenter(Vector3 center) {
    center_ = center;
    formChanged();
}

void BoxCollider::setSize(Vector3 size) {
    size_ = size;
    formChanged();
}

std::unique_ptr<Shape> BoxCollider::makeShape(Vector3 scale) const {
    return makeBox(glm::max(glm::abs(size_ * scale), 1e-4f));
}

void SphereCollider::describe(Describe<SphereCollider>& sphere) {
    sphere.property("center", &SphereCollider::center, &SphereCollider::setCenter)
        .property("radius", &SphereCollider::radius, &SphereCollider::setRadius);
}

void SphereCollider::setCenter(Vector3 center) {
    center_ = center;
    formChanged();
}

void SphereCollider::setRadius(float radius) {
    radius_ = radius;
    formChanged();
}

std::unique_ptr<Shape> SphereCollider::makeShape(Vector3 scale) const { return makeCapsule(radius_ * largest(scale), 0); }

void CapsuleCollider::describe(Describe<CapsuleCollider>& capsule) {
    capsule.property("center", &CapsuleCollider::center, &CapsuleCollider::setCenter)
        .property("radius", &CapsuleCollider::radius, &CapsuleCollider::setRadius)
        .property("height", &CapsuleCollider::height, &CapsuleCollider::setHeight)
        .property("axis", &CapsuleCollider::axis, &CapsuleCollider::setAxis)
        .field("yields", &CapsuleCollider::yields);
}

void CapsuleCollider::setCenter(Vector3 center) {
    center_ = center;
    formChanged();
}

void CapsuleCollider::setRadius(float radius) {
    radius_ = radius;
    formChanged();
}

void CapsuleCollider::setHeight(float height) {
    height_ = height;
    formChanged();
}

void CapsuleCollider::setAxis(Axis axis) {
    axis_ = axis;
    formChanged();
}

std::unique_ptr<Shape> CapsuleCollider::makeShape(Vector3 scale) const {
    int axis = static_cast<int>(axis_);
    float thickness = std::max(std::abs(scale[(axis + 1) % 3]), std::abs(scale[(axis + 2) % 3]));
    return makeCapsule(radius_ * thickness, height_ * std::abs(scale[axis]));
}

Quaternion CapsuleCollider::shapeRotation() const {
    if (axis_ == Axis::y) return noRotation;
    return axis_ == Axis::x ? rotationAbout(forward, 90) : rotationAbout(right, 90);
}

void MeshCollider::describe(Describe<MeshCollider>& mesh) {
    mesh.property("mesh", &MeshCollider::mesh, &MeshCollider::setMesh)
        .property("convex", &MeshCollider::isConvex, &MeshCollider::setConvex);
}

void MeshCollider::setMesh(Asset<Mesh> mesh) {
    mesh_ = std::move(mesh);
    form_ = nullptr;
    formChanged();
}

void MeshCollider::setConvex(bool convex) {
    convex_ = convex;
    formChanged();
}

std::unique_ptr<Shape> MeshCollider::makeShape(Vector3 scale) const {
    if (!mesh_ || scale.x * scale.y * scale.z == 0) return nullptr;
    if (!form_ && !mesh_->path().empty()) form_ = findAsset<CollisionMesh>(mesh_->path());
    if (!form_) form_ = make<CollisionMesh>(mesh_->positions(), mesh_->usedTriangles());
    if (form_->empty()) return nullptr;
    return convex_ ? makeHull(*form_, scale) : makeMesh(form_, scale);
}

}
