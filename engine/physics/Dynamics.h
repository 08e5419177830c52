#pragma once

#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/bullet.h"

#include <memory>
#include <vector>

namespace tess {

class BodyJoint;
struct Solid;

struct RigidBody::Parts {
    Parts() : form(false), body(1, nullptr, &form) {}
    btVector3 armTo(Vector3 point, const RigidBody& body) const;

    btCompoundShape form;                             // of all its colliders
    btRigidBody body;                                 // around the centre of mass
    Vector3 center{0};                                // of mass, in the object
    int depth = 0;                                    // of the object in the scene
    btTransform last = btTransform::getIdentity();    // before the last step
    uint64_t neededIn = 0;    // the last step in which something could run into it, for kinematic ones
    bool formStale = true;
    bool poseStale = true;
    bool isBetween = false;    // shown where it isn't in the simulation
};

// The world of forces: rigid bodies, and as scenery all solid colliders without one.
class Dynamics {
public:
    static Dynamics& get();
    ~Dynamics();

    void add(RigidBody& body);
    void remove(RigidBody& body);
    void refresh(RigidBody& body);    // its colliders and the pose that was set
    void setMass(RigidBody& body);
    void setGravity(RigidBody& body);

    void add(BodyJoint& joint) { joints_.push_back(&joint); }
    void remove(BodyJoint& joint) { std::erase(joints_, &joint); }

    void place(Solid& solid);    // it has come, moved or changed
    void drop(Solid& solid);     // its shape goes

    void step(float seconds);
    // Poses come in steps, and frames fall between them: `part` of a step has passed since the last one. Bodies are shown
    // on their way from the step before it.
    void showBetween(float part);
    void show(RigidBody& body);
    void setGravity(Vector3 gravity);
    btDiscreteDynamicsWorld& world() { return *world_; }

private:
    Dynamics();
    void enter(RigidBody& body);
    void gatherForm(RigidBody& body);
    void forget(btCollisionObject& object);    // what it touched
    void wakeAround(const Solid& solid);
    static LayerMask layersOf(const RigidBody& body);    // of its colliders
    LayerMask layersOfObstacles() const;
    void chooseBodies(float seconds);
    void showAll();
    void reportContacts();

    static btDefaultCollisionConstructionInfo pools();
    btDefaultCollisionConfiguration configuration_{pools()};
    btCollisionDispatcher dispatcher_{&configuration_};
    btDbvtBroadphase broadphase_;
    btSequentialImpulseConstraintSolver solver_;
    std::unique_ptr<btDiscreteDynamicsWorld> world_;
    std::vector<RigidBody*> bodies_;    // those of parents first
    std::vector<BodyJoint*> joints_;
    uint64_t steps_ = 0;
    float shownPart_ = 1;
};

}
