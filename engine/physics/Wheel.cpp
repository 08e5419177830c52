#include "engine/physics/Wheel.h"

#include "engine/base/Clock.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Dynamics.h"
#include "engine/physics/Physics.h"
#include "engine/physics/collisionRules.h"
#include "engine/scene/Object.h"

#include <BulletDynamics/Vehicle/btRaycastVehicle.h>

#include <cmath>

namespace tess {

// A vehicle with one wheel, since each wheel comes and goes on its own.
struct Wheel::Drive final : btActionInterface, btVehicleRaycaster {
    Drive(Wheel& wheel, RigidBody& body) : wheel(wheel), body(body), vehicle({}, &body.parts_->body, this) {
        vehicle.setCoordinateSystem(0, 1, 2);
        vehicle.addWheel({0, 0, 0}, {0, -1, 0}, {-1, 0, 0}, 1, 1, {}, true);
        Dynamics::get().world().addAction(this);
    }
    ~Drive() { Dynamics::get().world().removeAction(this); }

    void updateAction(btCollisionWorld*, btScalar seconds) override {
        if (!body || !body->isLive()) return;
        Transform& chassis = body->transform();
        btWheelInfo& info = vehicle.getWheelInfo(0);
        Vector3 top = glm::inverse(chassis.rotation()) * (wheel.transform().position() - chassis.position());
        info.m_chassisConnectionPointCS = toBullet(top - body->centerOfMass());
        info.m_suspensionRestLength1 = wheel.suspensionDistance;
        info.m_maxSuspensionTravelCm = wheel.suspensionDistance * 100;
        info.m_wheelsRadius = wheel.radius;
        info.m_suspensionStiffness = wheel.stiffness;
        info.m_wheelsDampingCompression = info.m_wheelsDampingRelaxation = 0.7f * std::sqrt(wheel.stiffness);
        info.m_maxSuspensionForce = INFINITY;
        info.m_frictionSlip = wheel.grip;
        vehicle.applyEngineForce(wheel.motorTorque / wheel.radius, 0);
        vehicle.setBrake(wheel.brakeTorque / wheel.radius * seconds, 0);
        vehicle.setSteeringValue(glm::radians(wheel.steerAngle), 0);
        if (body->isAsleep() && wheel.motorTorque != 0) body->wake();
        if (!body->isAsleep()) vehicle.updateVehicle(seconds);
    }
    void debugDraw(btIDebugDraw*) override {}

    void* castRay(const btVector3& from, const btVector3& to, btVehicleRaycasterResult& result) override {
        Vector3 start = fromBullet(from), way = fromBullet(to) - start;
        constexpr float flattest = 0.3f;    // a steeper surface is the side of a step, not ground
        for (const RayHit& hit : physics::raycastAll(start, way, glm::length(way))) {
            if (hit.collider->isTrigger() || hit.collider->object().isBelow(body->object())) continue;
            if (!isObstacle(*hit.collider, *body) || glm::dot(hit.normal, body->transform().up()) < flattest) continue;
            result.m_hitPointInWorld = toBullet(hit.point);
            result.m_hitNormalInWorld = toBullet(hit.normal);
            result.m_distFraction = hit.distance / glm::length(way);
            return this;    // anything but none
        }
        return nullptr;
    }

    Wheel& wheel;
    Ref<RigidBody> body;
    btRaycastVehicle vehicle;
};

void Wheel::describe(Describe<Wheel>& wheel) {
    wheel.field("radius", &Wheel::radius)
        .field("suspensionDistance", &Wheel::suspensionDistance)
        .field("stiffness", &Wheel::stiffness)
        .field("grip", &Wheel::grip)
        .field("motorTorque", &Wheel::motorTorque)
        .field("brakeTorque", &Wheel::brakeTorque)
        .field("steerAngle", &Wheel::steerAngle);
}

Wheel::Wheel() = default;
Wheel::~Wheel() = default;

void Wheel::enabled() {
    Ref<RigidBody> body = object().getInParents<RigidBody>();
    if (!body) throw std::logic_error("a wheel needs a body above it");
    drive_ = std::make_unique<Drive>(*this, *body);
}

void Wheel::disabled() { drive_.reset(); }

float Wheel::rpm() const {
    return drive_ ? drive_->vehicle.getWheelInfo(0).m_deltaRotation / fixedStep * 60 / 6.2831853f : 0;
}

bool Wheel::isGrounded() const { return drive_ && drive_->vehicle.getWheelInfo(0).m_raycastInfo.m_isInContact; }

Vector3 Wheel::contactPoint() const {
    return isGrounded() ? fromBullet(drive_->vehicle.getWheelInfo(0).m_raycastInfo.m_contactPointWS)
                        : transform().position() - transform().up() * (suspensionDistance + radius);
}

}
