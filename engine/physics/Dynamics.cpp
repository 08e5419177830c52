#include "engine/physics/Dynamics.h"

#include "engine/physics/BodyJoint.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/Space.h"
#include "engine/physics/collisionRules.h"
#include "engine/scene/Object.h"
#include "engine/scene/layers.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

Place placeOf(const Object& object) {
    const Transform& transform = object.transform();
    return {glm::mat3_cast(transform.rotation()), transform.position()};
}

bool isClose(const btTransform& a, const btTransform& b) {
    constexpr float close = 1e-3f;
    if ((a.getOrigin() - b.getOrigin()).length2() > close * close) return false;
    for (int row = 0; row < 3; ++row) {
        if ((a.getBasis()[row] - b.getBasis()[row]).length2() > close * close) return false;
    }
    return true;
}

}

Dynamics& Dynamics::get() {
    static Dynamics dynamics;
    return dynamics;
}

// Bullet's own sizes are for thousands of bodies and take 4 MB; what doesn't fit is allocated one by one.
btDefaultCollisionConstructionInfo Dynamics::pools() {
    btDefaultCollisionConstructionInfo pools;
    pools.m_defaultMaxPersistentManifoldPoolSize = pools.m_defaultMaxCollisionAlgorithmPoolSize = 256;
    return pools;
}

Dynamics::Dynamics()
    : world_(std::make_unique<btDiscreteDynamicsWorld>(&dispatcher_, &broadphase_, &solver_, &configuration_)) {
    dispatcher_.setNearCallback(collideIfAllowed);
    gContactAddedCallback = pushStraight;
    world_->setForceUpdateAllAabbs(false);
    world_->setGravity({0, -9.81f, 0});
}

Dynamics::~Dynamics() = default;

// Bodies

void Dynamics::add(RigidBody& body) {
    RigidBody::Parts& parts = *body.parts_;
    parts.depth = 0;
    for (const Object* object = body.object().parent(); object; object = object->parent()) ++parts.depth;
    auto later = [](const RigidBody* a, const RigidBody* b) { return a->parts_->depth < b->parts_->depth; };
    bodies_.insert(std::upper_bound(bodies_.begin(), bodies_.end(), &body, later), &body);

    parts.body.setUserPointer(&body);
    parts.body.setUserIndex(ownedByBody);
    parts.formStale = parts.poseStale = true;
    setMass(body);
    if (!body.isKinematic()) enter(body);
}

void Dynamics::enter(RigidBody& body) {
    refresh(body);
    btRigidBody& inner = body.parts_->body;
    inner.setInterpolationWorldTransform(inner.getWorldTransform());
    world_->addRigidBody(&inner);
    setGravity(body);
}

void Dynamics::remove(RigidBody& body) {
    std::erase(bodies_, &body);
    if (body.parts_->body.getNumConstraintRefs() > 0) {
        for (BodyJoint* joint : joints_) {
            if (joint->first_ == body || joint->second_ == body) joint->unlink();
        }
    }
    if (body.parts_->body.isInWorld()) world_->removeRigidBody(&body.parts_->body);
}

void Dynamics::refresh(RigidBody& body) {
    RigidBody::Parts& parts = *body.parts_;
    if (parts.formStale) gatherForm(body);
    if (!parts.poseStale) return;
    parts.poseStale = false;
    Place place = placeOf(body.object());
    place.position = place.toWorld(parts.center);
    btTransform there = toBullet(place);
    // A kinematic body has the speed of its way since the last step, unless it was put somewhere else.
    constexpr float longestStep = 2;
    bool jumped = (there.getOrigin() - parts.body.getWorldTransform().getOrigin()).length2() > longestStep * longestStep;
    parts.body.setWorldTransform(there);
    parts.last = there;
    if (jumped || !body.isKinematic()) parts.body.setInterpolationWorldTransform(there);
    parts.body.activate(true);
}

void Dynamics::setMass(RigidBody& body) {
    btRigidBody& inner = body.parts_->body;
    btVector3 inertia(0, 0, 0);
    if (!body.isKinematic()) body.parts_->form.calculateLocalInertia(body.mass(), inertia);
    inner.setMassProps(body.isKinematic() ? 0 : body.mass(), inertia);
    inner.updateInertiaTensor();
    inner.setCollisionFlags(body.isKinematic() ? btCollisionObject::CF_KINEMATIC_OBJECT : 0);
}

void Dynamics::setGravity(RigidBody& body) {
    body.parts_->body.setGravity(body.usesGravity() ? world_->getGravity() : btVector3(0, 0, 0));
}

void Dynamics::setGravity(Vector3 gravity) {
    world_->setGravity(toBullet(gravity));
    for (RigidBody* body : bodies_) setGravity(*body);
}

LayerMask Dynamics::layersOf(const RigidBody& body) {
    LayerMask layers = 0;
    for (const Collider* collider : body.colliders_) layers |= layerBit(collider->object().layer());
    return layers;
}

void Dynamics::gatherForm(RigidBody& body) {
    RigidBody::Parts& parts = *body.parts_;
    parts.formStale = false;
    Space::get().refresh(layersOf(body));
    Place place = placeOf(body.object());
    struct Part {
        Solid* solid;
        btTransform place;
    };
    std::vector<Part> found;
    Vector3 center(0);
    float volume = 0;
    for (Collider* collider : body.colliders_) {
        Solid* solid = collider->solid_.get();
        if (!solid || !solid->shape || collider->isTrigger()) continue;
        Vector3 position = place.toLocal(solid->place.position);
        found.push_back({solid, toBullet({glm::transpose(place.turn) * solid->place.turn, position})});
        Vector3 size = solid->bounds.size;
        float part = size.x * size.y * size.z;
        center += position * part;
        volume += part;
    }
    center = glm::any(glm::isnan(body.givenCenter_)) ? (volume > 0 ? center / volume : Vector3(0)) : body.givenCenter_;
    for (Part& part : found) part.place.getOrigin() -= toBullet(center);

    btCompoundShape& form = parts.form;
    bool same = int(found.size()) == form.getNumChildShapes() && glm::distance(center, parts.center) < 1e-3f;
    for (size_t i = 0; same && i < found.size(); ++i)
        same = form.getChildShape(int(i)) == &found[i].solid->shape->bullet() &&
               isClose(form.getChildTransform(int(i)), found[i].place);
    if (same) return;

    while (form.getNumChildShapes() > 0) form.removeChildShapeByIndex(form.getNumChildShapes() - 1);
    float thickness = INFINITY;
    for (Part& part : found) {
        btCollisionShape& shape = part.solid->shape->bullet();
        shape.setUserPointer(part.solid);
        form.addChildShape(part.place, &shape);
        Vector3 size = part.solid->bounds.size;
        thickness = std::min({thickness, size.x, size.y, size.z});
    }
    if (center != parts.center) parts.poseStale = true;
    parts.center = center;
    setMass(body);
    // A body that moves by more than half of itself in a step is swept, so that it can't pass a wall. Bullet does that only for a
    // single convex shape.
    const bool isSimple = found.size() == 1 && found[0].solid->shape->bullet().isConvex() &&
                          isClose(found[0].place, btTransform::getIdentity());
    parts.body.setCollisionShape(isSimple ? &found[0].solid->shape->bullet() : &form);
    parts.body.setCcdMotionThreshold(found.empty() ? 0 : thickness / 2);
    parts.body.setCcdSweptSphereRadius(found.empty() ? 0 : thickness / 4);
    forget(parts.body);
    if (parts.body.isInWorld()) world_->updateSingleAabb(&parts.body);
}

void Dynamics::forget(btCollisionObject& object) {
    if (btBroadphaseProxy* proxy = object.getBroadphaseHandle())
        broadphase_.getOverlappingPairCache()->cleanProxyFromPairs(proxy, &dispatcher_);
}

// Scenery

void Dynamics::place(Solid& solid) {
    if (RigidBody* body = solid.collider.body().get()) {
        body->parts_->formStale = true;
        return;
    }
    if (!solid.shape || solid.collider.isTrigger()) return drop(solid);
    bool isNew = !solid.scenery;
    if (isNew) {
        solid.scenery = std::make_unique<btCollisionObject>();
        solid.scenery->setUserPointer(&solid);
        solid.scenery->setUserIndex(ownedBySolid);
        solid.scenery->setCollisionShape(&solid.shape->bullet());
        solid.scenery->setFriction(1);
        solid.scenery->setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT |
                                         btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
        solid.scenery->setActivationState(ISLAND_SLEEPING);    // its bounds change only here
    }
    solid.scenery->setWorldTransform(toBullet(solid.place));
    if (isNew) {
        world_->addCollisionObject(solid.scenery.get());
    } else {
        world_->updateSingleAabb(solid.scenery.get());
        wakeAround(solid);
    }
}

void Dynamics::drop(Solid& solid) {
    if (solid.scenery) {
        wakeAround(solid);
        world_->removeCollisionObject(solid.scenery.get());
        solid.scenery.reset();
    }
    RigidBody* body = solid.collider.body().get();
    if (!body || !solid.shape) return;
    body->parts_->form.removeChildShape(&solid.shape->bullet());
    body->parts_->body.setCollisionShape(&body->parts_->form);
    body->parts_->formStale = true;
    forget(body->parts_->body);
}

void Dynamics::wakeAround(const Solid& solid) {
    struct Wake final : btBroadphaseAabbCallback {
        bool process(const btBroadphaseProxy* proxy) override {
            auto& object = *static_cast<btCollisionObject*>(proxy->m_clientObject);
            if (!object.isStaticOrKinematicObject()) object.activate();
            return true;
        }
    } wake;
    btVector3 low, high;
    solid.scenery->getCollisionShape()->getAabb(solid.scenery->getWorldTransform(), low, high);
    broadphase_.aabbTest(low, high, wake);
}

// Steps

void Dynamics::step(float seconds) {
    Space::get().refresh(layersOfObstacles());
    chooseBodies(seconds);
    for (RigidBody* body : bodies_) body->parts_->last = body->parts_->body.getWorldTransform();
    world_->stepSimulation(seconds, 0);
    showBetween(1);
    reportContacts();
}

// The layers that matter to bodies which forces move. A car meets no bones, for example, and there are hundreds of them.
LayerMask Dynamics::layersOfObstacles() const {
    LayerMask layers = 0;
    for (const RigidBody* body : bodies_) {
        if (!body->isKinematic()) layers |= layersMeeting(body->object().layer()) | layersOf(*body);
    }
    return layers;
}

// Each bone of each figure is a kinematic body, so only those take part that are near one which forces move.
void Dynamics::chooseBodies(float seconds) {
    ++steps_;
    for (RigidBody* body : bodies_) {
        if (body->isKinematic()) continue;
        refresh(*body);
        float reach = 0.2f + glm::length(body->velocity()) * seconds;
        for (const Collider* collider : body->colliders_) {
            if (!collider->solid_->shape) continue;
            Bounds near = collider->solid_->bounds;
            near.size += 2 * reach;
            Space::get().visit(near, layersMeeting(body->object().layer()), [&](const Solid& solid) {
                if (RigidBody* neighbour = solid.collider.body().get()) neighbour->parts_->neededIn = steps_;
            });
        }
    }
    for (BodyJoint* joint : joints_) joint->refresh();
    for (RigidBody* body : bodies_) {
        if (!body->isKinematic()) continue;
        btRigidBody& inner = body->parts_->body;
        bool needed = body->parts_->neededIn == steps_ || inner.getNumConstraintRefs() > 0;
        if (needed && inner.isInWorld())
            refresh(*body);
        else if (needed)
            enter(*body);
        else if (inner.isInWorld())
            world_->removeRigidBody(&inner);
    }
}

void Dynamics::showBetween(float part) {
    shownPart_ = part;
    for (RigidBody* body : bodies_) {
        if (!body->isKinematic()) refresh(*body);    // the game may have put it somewhere else
    }
    for (RigidBody* body : bodies_) {
        const RigidBody::Parts& parts = *body->parts_;
        // A sleeping one may have been carried along by a parent that moved.
        if (!body->isKinematic() && (parts.body.isActive() || parts.isBetween || parts.poseStale)) show(*body);
    }
}

void Dynamics::show(RigidBody& body) {
    RigidBody::Parts& parts = *body.parts_;
    const btTransform &now = parts.body.getWorldTransform(), &last = parts.last;
    parts.isBetween = shownPart_ < 1 && parts.body.isActive();
    Vector3 center = fromBullet(now.getOrigin());
    Quaternion rotation = fromBullet(now.getRotation());
    if (parts.isBetween) {
        center = lerp(fromBullet(last.getOrigin()), center, shownPart_);
        rotation = nlerp(fromBullet(last.getRotation()), rotation, shownPart_);
    }
    Transform& transform = body.transform();
    transform.setPose(center - rotation * parts.center, rotation);
    transform.matrix();    // from now on it tells again when somebody sets it
    parts.poseStale = false;
}

void Dynamics::reportContacts() {
    for (int i = 0; i < dispatcher_.getNumManifolds(); ++i) {
        const btPersistentManifold& touch = *dispatcher_.getManifoldByIndexInternal(i);
        for (int k = 0; k < touch.getNumContacts(); ++k) {
            const btManifoldPoint& point = touch.getContactPoint(k);
            if (point.getDistance() > 0.02f) continue;
            Collider* a = colliderOf(*touch.getBody0(), point.m_index0);
            Collider* b = colliderOf(*touch.getBody1(), point.m_index1);
            if (a && b) Contacts::get().collide(*a, *b);
        }
    }
}

}
