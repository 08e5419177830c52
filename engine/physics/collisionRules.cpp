#include "engine/physics/collisionRules.h"

#include "engine/physics/CharacterController.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Space.h"
#include "engine/scene/Object.h"
#include "engine/scene/layers.h"

#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionDispatch/btManifoldResult.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>

#include <cmath>

namespace tess {

namespace {

RigidBody* bodyOf(const btCollisionObject& object) {
    return object.getUserIndex() == ownedByBody ? static_cast<RigidBody*>(object.getUserPointer()) : nullptr;
}

constexpr float outweighsPeople = 300;    // kilograms

bool mayCollide(const btCollisionObject& a, const btCollisionObject& b) {
    for (const btCollisionObject* object : {&a, &b}) {
        if (RigidBody* body = bodyOf(*object); body && !body->detectsCollisions()) return false;
    }
    bool oneFigure = a.getUserIndex2() >= 0 && a.getUserIndex2() == b.getUserIndex2();    // see BodyJoint
    if (oneFigure) return false;
    RigidBody *first = bodyOf(a), *second = bodyOf(b);
    if (first && second) return layersMeet(first->object().layer(), second->object().layer());
    if (!first && !second) return false;
    return first ? isObstacle(*colliderOf(b, 0), *first) : isObstacle(*colliderOf(a, 0), *second);
}

}

bool isObstacle(const Collider& collider, const RigidBody& body) {
    const Object& object = collider.body() ? collider.body()->object() : collider.object();
    if (!layersMeet(object.layer(), body.object().layer())) return false;
    return body.mass() < outweighsPeople || !collider.type().isA(CharacterController::staticType());
}

Collider* colliderOf(const btCollisionObject& object, int part) {
    if (!bodyOf(object)) return &static_cast<Solid*>(object.getUserPointer())->collider;
    const btCollisionShape& shape = *object.getCollisionShape();
    if (!shape.isCompound()) return &static_cast<Solid*>(shape.getUserPointer())->collider;
    auto& form = static_cast<const btCompoundShape&>(shape);
    if (part < 0 || part >= form.getNumChildShapes()) return nullptr;
    return &static_cast<Solid*>(form.getChildShape(part)->getUserPointer())->collider;
}

void collideIfAllowed(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
    auto& a = *static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject);
    auto& b = *static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject);
    if (mayCollide(a, b)) {
        btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
    } else if (pair.m_algorithm) {    // they did before
        pair.m_algorithm->~btCollisionAlgorithm();
        dispatcher.freeCollisionAlgorithm(pair.m_algorithm);
        pair.m_algorithm = nullptr;
    }
}

bool pushStraight(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int, const btCollisionObjectWrapper* b,
                  int, int) {
    bool isSecond = b->getCollisionShape()->getShapeType() == TRIANGLE_SHAPE_PROXYTYPE;
    const btCollisionObjectWrapper& object = isSecond ? *b : *a;
    if (object.getCollisionShape()->getShapeType() != TRIANGLE_SHAPE_PROXYTYPE) return false;
    btVector3 face;
    static_cast<const btTriangleShape*>(object.getCollisionShape())->calcNormal(face);
    face = object.getWorldTransform().getBasis() * face;
    btVector3 push = isSecond ? point.m_normalWorldOnB : -point.m_normalWorldOnB;    // away from the triangle
    float slant = push.dot(face);
    if (std::abs(slant) < 0.35f) {
        point.m_distance1 = 1;    // too far apart to matter
    } else {
        point.m_distance1 *= std::abs(slant);
        point.m_normalWorldOnB = slant > 0 == isSecond ? face : -face;
    }
    point.m_positionWorldOnB = point.m_positionWorldOnA - point.m_normalWorldOnB * point.m_distance1;
    point.m_localPointB = b->getWorldTransform().invXform(point.m_positionWorldOnB);
    return true;
}

}
