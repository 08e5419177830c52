#pragma once

#include "engine/physics/CollisionMesh.h"
#include "engine/physics/bullet.h"
#include "engine/physics/sweep.h"

#include <memory>
#include <vector>

namespace tess {

// Takes the hits of a ray. Hits farther away than `reach` may be left out.
struct RayTarget {
    float reach;
    virtual void meet(float distance, Vector3 normal) = 0;

protected:
    explicit RayTarget(float reach) : reach(reach) {}
    ~RayTarget() = default;
};

// The scaled form of a collider, around its own centre.
class Shape {
public:
    virtual ~Shape() = default;
    virtual Bounds bounds(const Place& place) const = 0;
    // Names the surfaces that the ray goes into, from their front side. One that starts inside a convex shape meets nothing.
    virtual void castRay(Vector3 from, Vector3 direction, RayTarget& target) const = 0;
    virtual bool contains(Vector3 point) const = 0;
    virtual Capsule core(const Place& place) const = 0;    // something round inside, for sweeps
    virtual void addObstacles(const Place& place, const Bounds& near, std::vector<Obstacle>& obstacles) const = 0;

    btCollisionShape& bullet() const { return *bullet_; }
    // Thickness of the rounding around the core: GJK works on shapes without their margin.
    float rounding() const { return rounding_; }

protected:
    std::unique_ptr<btCollisionShape> bullet_;
    float rounding_ = 0;
};

std::unique_ptr<Shape> makeBox(Vector3 size);
std::unique_ptr<Shape> makeCapsule(float radius, float height);    // along y; a sphere when it is no higher than wide
std::unique_ptr<Shape> makeHull(const CollisionMesh& mesh, Vector3 scale);    // the convex hull of its points
std::unique_ptr<Shape> makeMesh(const Asset<CollisionMesh>& mesh, Vector3 scale);

// Whether two shapes have a point in common. Two meshes never have.
bool overlap(const Shape& a, const Place& placeOfA, const Shape& b, const Place& placeOfB);

}
