#include "engine/physics/CharacterController.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Space.h"
#include "engine/physics/obstacles.h"
#include "engine/physics/walk.h"
#include "engine/scene/Object.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

constexpr float lightBody = 5;       // kilograms; what weighs less does not stop a character
constexpr float strength = 600;      // newtons, to push what weighs more
constexpr float partingSpeed = 3;    // metres a second, of characters that overlap

// The way out of another character's very place: usually backwards, sometimes another one, since there may be a wall.
Vector3 anyWay() {
    const float most = randomFloat(0, 1) < 0.9f ? 10 : 180;    // degrees
    return rotationAbout(up, randomFloat(-most, most)) * -forward;
}

// Characters are neither ground nor ceiling to one another: each is a pillar, as wide as it is where the other one meets
// it. Those that overlap, since they were put there or fell on somebody, don't stop each other; they part sideways, by the
// way that is returned.
Vector3 partFromOthers(const Capsule& self, Obstacles& obstacles) {
    constexpr float overlapAllowed = 1e-3f, tall = 100;
    Vector3 parting(0);
    std::erase_if(obstacles.all, [&](Obstacle& other) {
        if (other.isTriangle() || !obstacles.owners[other.owner]->partsGently()) return false;
        const float above =
            std::max(std::min(other.a.y, other.b.y) - self.high.y, self.low.y - std::max(other.a.y, other.b.y));
        const float reach = self.radius + other.radius;
        if (above >= reach) return true;
        const float width = above > 0 ? std::sqrt(reach * reach - above * above) : reach;
        Vector3 away(self.low.x - other.a.x, 0, self.low.z - other.a.z);
        const float distance = glm::length(away);
        if (distance < width - overlapAllowed) {
            if (distance < overlapAllowed) away = anyWay();
            parting += normalized(away) * std::min(width - distance, partingSpeed * frameTime());
            return true;
        }
        other.a.y -= tall;
        other.b.y += tall;
        other.radius = width - self.radius;
        return other.radius <= 0;
    });
    return parting;
}

// A car can be pressed over a character that stands before a wall. Such a body lets the character walk out of it.
void passBodiesAround(const Capsule& self, Obstacles& obstacles) {
    constexpr float touch = 0.1f;    // metres; a character that stands on a car or leans against it is outside
    const auto letsOut = [](const Collider* part) { return part->body() && part->body()->letsOut; };
    LayerMask layers = 0;
    for (const Collider* part : obstacles.owners) {
        if (letsOut(part)) layers |= layerBit(part->object().layer());
    }
    if (!layers || !physics::anyInCapsule(self.low, self.high, self.radius - touch, layers)) return;
    std::erase_if(obstacles.all, [&](const Obstacle& obstacle) { return letsOut(obstacles.owners[obstacle.owner]); });
}

}

void CharacterController::describe(Describe<CharacterController>& controller) {
    controller.property("height", &CharacterController::height, &CharacterController::setHeight)
        .property("radius", &CharacterController::radius, &CharacterController::setRadius)
        .property("center", &CharacterController::center, &CharacterController::setCenter)
        .field("skinWidth", &CharacterController::skinWidth)
        .field("stepHeight", &CharacterController::stepHeight)
        .field("steepest", &CharacterController::steepest)
        .property("detectCollisions", &CharacterController::detectsCollisions, &CharacterController::setDetectsCollisions);
}

// The game sets the same height every frame, so only a change costs something.
void CharacterController::setHeight(float height) {
    if (height == height_) return;
    height_ = height;
    formChanged();
}

void CharacterController::setRadius(float radius) {
    if (radius == radius_) return;
    radius_ = radius;
    formChanged();
}

void CharacterController::setCenter(Vector3 center) {
    if (center == center_) return;
    center_ = center;
    formChanged();
}

void CharacterController::enabled() {
    if (collides_) Collider::enabled();
}

void CharacterController::disabled() {
    if (collides_) Collider::disabled();
}

void CharacterController::setDetectsCollisions(bool on) {
    if (on == collides_) return;
    collides_ = on;
    if (isLive()) on ? Collider::enabled() : Collider::disabled();
}

std::unique_ptr<Shape> CharacterController::makeShape(Vector3) const { return makeCapsule(radius_, height_); }

MoveFlags CharacterController::move(Vector3 way) {
    if (!isLive()) return {};
    float length = std::max(height_ - 2 * radius_, 0.f);
    Vector3 low = transform().position() + center_ - up * (length / 2);
    Capsule capsule{low, low + up * length, radius_ + skinWidth};

    static Obstacles obstacles;
    Gait gait{stepHeight, std::cos(glm::radians(steepest))};
    Reach reach(capsule, way, stepHeight + 0.01f);
    reach.high.y += glm::length(Vector2(way.x, way.z)) / gait.steepest;    // where a slope may lead
    obstacles.gather(reach, object(), lightBody);
    passBodiesAround(capsule, obstacles);
    if (room_ > 0 && room_ < length) {
        Vector3 top = low + up * room_;
        auto ceiling = sweep({top, top, capsule.radius}, capsule.high - top, obstacles.all);
        if (ceiling) capsule.high = top + (capsule.high - top) * ceiling->part;
    }
    room_ = glm::distance(capsule.low, capsule.high);

    way += partFromOthers(capsule, obstacles);
    Walk walk = tess::walk(capsule, way, flags_.below, gait, obstacles.all);
    flags_ = {walk.sides, walk.below};
    velocity_ = frameTime() > 0 ? walk.way / frameTime() : Vector3(0);
    transform().setPosition(transform().position() + walk.way);

    std::vector<Ref<Collider>> touched;
    for (const Walk::Contact& contact : walk.touched) {
        Collider& other = *obstacles.owners[contact.owner];
        touched.push_back(other);
        if (other.body() && !other.body()->isKinematic()) push(*other.body(), way, contact.normal);
    }
    MoveFlags flags = flags_;    // a handler may move it again
    Ref<Collider> self(this);
    for (const Ref<Collider>& other : touched) {
        if (self && other) Contacts::get().touch(*this, *other);
    }
    return flags;
}

// Pushes a body up to the speed at which the character wants to go.
void CharacterController::push(RigidBody& body, Vector3 way, Vector3 normal) const {
    Vector3 there = normalized({-normal.x, 0, -normal.z});
    if (std::abs(normal.y) > 0.5f || frameTime() <= 0) return;
    float missing = glm::dot(way, there) / frameTime() - glm::dot(body.velocity(), there);
    if (missing > 0) body.addImpulse(there * std::min(missing * body.mass(), strength * frameTime()));
}

}
