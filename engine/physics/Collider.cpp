#include "engine/physics/Collider.h"

#include "engine/physics/Contacts.h"
#include "engine/physics/Dynamics.h"
#include "engine/physics/Space.h"
#include "engine/scene/Object.h"

namespace tess {

void Collider::describe(Describe<Collider>& collider) {
    collider.property("isTrigger", &Collider::isTrigger, &Collider::setTrigger)
        .field("contactsOnly", &Collider::contactsOnly);
}

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::setTrigger(bool on) {
    if (on == trigger_) return;
    if (solid_ && trigger_) Contacts::get().removeTrigger(*solid_);
    trigger_ = on;
    if (solid_ && trigger_) Contacts::get().addTrigger(*solid_);
    formChanged();
}

Bounds Collider::bounds() const {
    if (!solid_) return {transform().position(), Vector3(0)};
    Space::get().refresh();
    return solid_->shape ? solid_->bounds : Bounds{solid_->place.position, Vector3(0)};
}

std::vector<Vector3> Collider::triangles() const {
    std::unique_ptr<Shape> shape = makeShape(transform().scale());
    if (!shape) return {};
    Place place = Space::placeOf(*this);
    Bounds bounds = shape->bounds(place);
    bounds.size += 0.1f;
    std::vector<Obstacle> obstacles;
    shape->addObstacles(place, bounds, obstacles);
    if (!obstacles.empty() && !obstacles.front().isTriangle()) {
        obstacles.clear();
        makeBox(shape->bounds(place).size)->addObstacles({glm::mat3(1), place.position}, bounds, obstacles);
    }
    std::vector<Vector3> corners;
    corners.reserve(obstacles.size() * 3);
    for (const Obstacle& triangle : obstacles) corners.insert(corners.end(), {triangle.a, triangle.b, triangle.c});
    return corners;
}

void Collider::enabled() {
    Space::get().add(*this);
    if (trigger_) Contacts::get().addTrigger(*solid_);
    transform().watch(*this);
    findBody();
}

void Collider::disabled() {
    transform().unwatch(*this);
    if (trigger_) Contacts::get().removeTrigger(*solid_);
    Space::get().remove(*this);
    findBody();
}

void Collider::parentChanged() { findBody(); }

void Collider::findBody() {
    Ref<RigidBody> found;
    for (const Object* object = solid_ ? &this->object() : nullptr; object && !found; object = object->parent()) {
        found = object->get<RigidBody>();
        if (found && !found->isLive()) found = nullptr;
    }
    if (found == body_) return;
    if (solid_) Dynamics::get().drop(*solid_);
    if (body_) std::erase(body_->colliders_, this);
    body_ = found;
    if (body_) body_->colliders_.push_back(this);
    if (solid_ && solid_->shape) Dynamics::get().place(*solid_);
}

void Collider::formChanged() {
    if (solid_) Space::get().reform(*solid_);
}

void Collider::poseChanged(Object&) { Space::get().setStale(*solid_); }

}
