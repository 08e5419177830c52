#include "engine/physics/Shape.h"

#include "engine/physics/MeshTree.h"

#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <LinearMath/btConvexHullComputer.h>

#include <algorithm>
#include <array>

namespace tess {

namespace {

constexpr float margin = 0.01f;    // of bodies, within which contacts are cheap

bool meet(const Bounds& bounds, Vector3 low, Vector3 high) {
    return glm::all(glm::lessThanEqual(low, bounds.max())) && glm::all(glm::lessThanEqual(bounds.min(), high));
}

void addTriangle(Vector3 a, Vector3 b, Vector3 c, const Bounds& near, std::vector<Obstacle>& obstacles) {
    if (meet(near, glm::min(glm::min(a, b), c), glm::max(glm::max(a, b), c)))
        obstacles.push_back(Obstacle::triangle(a, b, c));
}

// The bounds of a turned box, given those in its own frame.
Bounds turned(const Bounds& bounds, const glm::mat3& turn) {
    glm::mat3 extent(glm::abs(turn[0]), glm::abs(turn[1]), glm::abs(turn[2]));
    return {turn * bounds.center, extent * bounds.size};
}

class CapsuleShape final : public Shape {
public:
    CapsuleShape(float radius, float height) : radius_(radius), half_(std::max(height / 2 - radius, 0.f)) {
        if (half_ > 0)
            bullet_ = std::make_unique<btCapsuleShape>(radius, half_ * 2);
        else
            bullet_ = std::make_unique<btSphereShape>(radius);
        rounding_ = radius;
    }

    Bounds bounds(const Place& place) const override {
        return {place.position, 2.f * (glm::abs(place.turn[1]) * half_ + radius_)};
    }

    void castRay(Vector3 from, Vector3 direction, RayTarget& target) const override {
        if (contains(from)) return;
        // The endless tube first; where the ray enters it beyond an end, the ball there decides.
        float a = direction.x * direction.x + direction.z * direction.z;
        float b = from.x * direction.x + from.z * direction.z;
        float c = from.x * from.x + from.z * from.z - radius_ * radius_;
        float height = -direction.y;
        if (a > 1e-9f) {
            float square = b * b - a * c;
            if (square < 0) return;
            float distance = (-b - std::sqrt(square)) / a;
            height = from.y + direction.y * distance;
            if (std::abs(height) <= half_) {
                if (distance >= 0)
                    target.meet(distance,
                                Vector3(from.x + direction.x * distance, 0, from.z + direction.z * distance) / radius_);
                return;
            }
        }
        Vector3 offset = from - Vector3(0, std::copysign(half_, height), 0);
        float along = glm::dot(offset, direction);
        float square = along * along - glm::dot(offset, offset) + radius_ * radius_;
        if (square < 0) return;
        float distance = -along - std::sqrt(square);
        if (distance >= 0) target.meet(distance, (offset + direction * distance) / radius_);
    }

    bool contains(Vector3 point) const override {
        point.y -= std::clamp(point.y, -half_, half_);
        return glm::dot(point, point) <= radius_ * radius_;
    }

    Capsule core(const Place& place) const override {
        Vector3 reach = place.turn[1] * half_;
        return {place.position - reach, place.position + reach, radius_};
    }

    void addObstacles(const Place& place, const Bounds&, std::vector<Obstacle>& obstacles) const override {
        Capsule form = core(place);
        obstacles.push_back(Obstacle::capsule(form.low, form.high, radius_));
    }

private:
    float radius_, half_;
};

// A box or a convex hull: all points behind its planes.
class HullShape final : public Shape {
public:
    explicit HullShape(Vector3 size) {
        Vector3 half = size * 0.5f;
        for (int i = 0; i < 8; ++i) points_.push_back(half * Vector3(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1));
        corners_ = {0, 4, 6, 0, 6, 2, 1, 3, 7, 1, 7, 5, 0, 1, 5, 0, 5, 4,
                    2, 6, 7, 2, 7, 3, 0, 2, 3, 0, 3, 1, 4, 5, 7, 4, 7, 6};
        for (int axis = 0; axis < 3; ++axis) {
            Vector3 normal(0);
            normal[axis] = 1;
            planes_.push_back({normal, half[axis]});
            planes_.push_back({-normal, half[axis]});
        }
        bullet_ = std::make_unique<btBoxShape>(toBullet(half));
        bullet_->setMargin(std::min({margin, half.x / 2, half.y / 2, half.z / 2}));
        rounding_ = bullet_->getMargin();
    }

    HullShape(const std::vector<Vector3>& points, Vector3 scale) {
        std::vector<Vector3> scaled;
        for (const Vector3& point : points) scaled.push_back(point * scale);
        btConvexHullComputer hull;
        hull.compute(&scaled[0].x, sizeof(Vector3), static_cast<int>(scaled.size()), 0, 0);
        Vector3 center(0);
        for (int i = 0; i < hull.vertices.size(); ++i) {
            points_.push_back(fromBullet(hull.vertices[i]));
            center += points_.back() / float(hull.vertices.size());
        }
        for (int i = 0; i < hull.faces.size(); ++i) {
            const btConvexHullComputer::Edge* first = &hull.edges[hull.faces[i]];
            uint32_t start = first->getSourceVertex();
            for (auto* edge = first->getNextEdgeOfFace(); edge->getTargetVertex() != int(start);
                 edge = edge->getNextEdgeOfFace())
                addFace(start, edge->getSourceVertex(), edge->getTargetVertex(), center);
        }
        if (planes_.size() < 4) throw std::invalid_argument("a flat mesh has no convex hull");
        auto shape = std::make_unique<btConvexHullShape>(&points_[0].x, static_cast<int>(points_.size()), sizeof(Vector3));
        shape->setMargin(margin);
        bullet_ = std::move(shape);
    }

    Bounds bounds(const Place& place) const override {
        Vector3 low = place.toWorld(points_.front()), high = low;
        for (const Vector3& point : points_) {
            Vector3 there = place.toWorld(point);
            low = glm::min(low, there);
            high = glm::max(high, there);
        }
        return Bounds::between(low, high);
    }

    void castRay(Vector3 from, Vector3 direction, RayTarget& target) const override {
        float in = 0, out = target.reach;
        const Plane* entered = nullptr;
        for (const Plane& plane : planes_) {
            float height = glm::dot(plane.normal, from) - plane.offset;
            float speed = glm::dot(plane.normal, direction);
            if (height > 0 && speed >= 0) return;
            if (speed == 0) continue;
            float distance = -height / speed;
            if (speed > 0) {
                out = std::min(out, distance);
            } else if (height > 0 && distance >= in) {
                in = distance;
                entered = &plane;
            }
        }
        if (entered && in <= out) target.meet(in, entered->normal);
    }

    bool contains(Vector3 point) const override {
        return std::all_of(planes_.begin(), planes_.end(),
                           [&](const Plane& plane) { return glm::dot(plane.normal, point) <= plane.offset; });
    }

    Capsule core(const Place& place) const override {
        Vector3 center(0);
        for (const Vector3& point : points_) center += point / float(points_.size());
        float radius = INFINITY;
        for (const Plane& plane : planes_) radius = std::min(radius, plane.offset - glm::dot(plane.normal, center));
        return {place.toWorld(center), place.toWorld(center), radius};
    }

    void addObstacles(const Place& place, const Bounds& near, std::vector<Obstacle>& obstacles) const override {
        for (size_t i = 0; i < corners_.size(); i += 3)
            addTriangle(place.toWorld(points_[corners_[i]]), place.toWorld(points_[corners_[i + 1]]),
                        place.toWorld(points_[corners_[i + 2]]), near, obstacles);
    }

private:
    struct Plane {
        Vector3 normal;
        float offset;
    };

    void addFace(uint32_t a, uint32_t b, uint32_t c, Vector3 center) {
        Vector3 normal = normalized(glm::cross(points_[b] - points_[a], points_[c] - points_[a]));
        if (normal == zero) return;
        if (glm::dot(normal, center - points_[a]) > 0) {
            std::swap(b, c);
            normal = -normal;
        }
        corners_.insert(corners_.end(), {a, b, c});
        planes_.push_back({normal, glm::dot(normal, points_[a])});
    }

    std::vector<Vector3> points_;
    std::vector<uint32_t> corners_;
    std::vector<Plane> planes_;
};

// Finds where a ray crosses triangles. Neighbours overlap by a hair, so no ray slips through between them.
class TriangleRay : public btTriangleCallback {
public:
    TriangleRay(Vector3 from, Vector3 direction) : from_(from), direction_(direction) {}

    void processTriangle(btVector3* corners, int, int) final {
        constexpr float slack = 1e-5f;
        Vector3 a = fromBullet(corners[0]);
        Vector3 toB = fromBullet(corners[1]) - a, toC = fromBullet(corners[2]) - a;
        Vector3 normal = glm::cross(toB, toC);
        float speed = -glm::dot(normal, direction_);
        if (speed == 0) return;
        Vector3 offset = from_ - a;
        float distance = glm::dot(normal, offset) / speed;
        if (distance < 0) return;
        Vector3 turn = glm::cross(offset, direction_);
        float b = glm::dot(toC, turn) / speed, c = -glm::dot(toB, turn) / speed;
        if (b < -slack || c < -slack || b + c > 1 + slack) return;
        crossed(distance, normal, speed > 0);
    }

protected:
    virtual void crossed(float distance, const Vector3& normal, bool fromFront) = 0;

private:
    Vector3 from_, direction_;
};

class MeshShape final : public Shape {
public:
    MeshShape(const Asset<CollisionMesh>& mesh, Vector3 scale) : mesh_(mesh), scale_(scale), tree_(*mesh->tree().shape) {
        bullet_ = std::make_unique<btScaledBvhTriangleMeshShape>(&tree_, toBullet(scale));
        bullet_->setMargin(margin);
    }

    Bounds bounds(const Place& place) const override {
        Bounds scaled{mesh_->bounds().center * scale_, mesh_->bounds().size * glm::abs(scale_)};
        Bounds there = turned(scaled, place.turn);
        there.center += place.position;
        return there;
    }

    void castRay(Vector3 from, Vector3 direction, RayTarget& target) const override {
        struct Ray final : TriangleRay {
            Ray(Vector3 from, Vector3 direction, Vector3 scale, RayTarget& target)
                : TriangleRay(from, direction), scale(scale), target(target) {}
            void crossed(float distance, const Vector3& normal, bool fromFront) override {
                if (fromFront && distance <= target.reach) target.meet(distance, glm::normalize(normal / scale));
            }
            Vector3 scale;
            RayTarget& target;
        } ray(from / scale_, direction / scale_, scale_, target);
        // The tree has no order along the ray, so it is asked for one piece after the other until something is hit.
        constexpr float piece = 16;
        for (float start = 0; start < target.reach; start += piece) {
            float end = std::min(start + piece, target.reach);
            tree_.performRaycast(&ray, toBullet((from + direction * start) / scale_),
                                 toBullet((from + direction * end) / scale_));
        }
    }

    // A point is inside when the nearest surface above it shows its back.
    bool contains(Vector3 point) const override {
        struct Up final : TriangleRay {
            using TriangleRay::TriangleRay;
            void crossed(float distance, const Vector3&, bool fromFront) override {
                if (distance > nearest) return;
                nearest = distance;
                inside = !fromFront;
            }
            float nearest = INFINITY;
            bool inside = false;
        } up(point / scale_, tess::up);
        Vector3 from = point / scale_;
        if (!mesh_->bounds().contains(from)) return false;
        tree_.performRaycast(&up, toBullet(from), toBullet(Vector3(from.x, mesh_->bounds().max().y + 1, from.z)));
        return up.inside;
    }

    Capsule core(const Place& place) const override { return {place.position, place.position, 0}; }

    void addObstacles(const Place& place, const Bounds& near, std::vector<Obstacle>& obstacles) const override {
        bool mirrored = scale_.x * scale_.y * scale_.z < 0;
        visit(place, near, [&](const btVector3* corners) {
            Vector3 a = place.toWorld(fromBullet(corners[0]) * scale_);
            Vector3 b = place.toWorld(fromBullet(corners[1]) * scale_);
            Vector3 c = place.toWorld(fromBullet(corners[2]) * scale_);
            addTriangle(a, mirrored ? c : b, mirrored ? b : c, near, obstacles);
        });
    }

    bool touches(const Place& place, const Shape& other, const Place& placeOfOther) const;

private:
    template<class Visit>
    void visit(const Place& place, const Bounds& near, Visit visit) const {
        struct Visitor final : btTriangleCallback {
            explicit Visitor(Visit& visit) : visit(visit) {}
            void processTriangle(btVector3* corners, int, int) override { visit(corners); }
            Visit& visit;
        } visitor(visit);
        Bounds local = turned({near.center - place.position, near.size}, glm::transpose(place.turn));
        Vector3 a = local.min() / scale_, b = local.max() / scale_;
        tree_.processAllTriangles(&visitor, toBullet(glm::min(a, b)), toBullet(glm::max(a, b)));
    }

    Asset<CollisionMesh> mesh_;
    Vector3 scale_;
    btBvhTriangleMeshShape& tree_;
};

bool convexOverlap(const btCollisionShape& a, const btTransform& placeOfA, const btCollisionShape& b,
                   const btTransform& placeOfB, float reach) {
    btGjkEpaSolver2::sResults found;
    bool apart =
        btGjkEpaSolver2::Distance(static_cast<const btConvexShape*>(&a), placeOfA, static_cast<const btConvexShape*>(&b),
                                  placeOfB, placeOfB.getOrigin() - placeOfA.getOrigin(), found);
    return !apart || found.distance <= reach;
}

bool MeshShape::touches(const Place& place, const Shape& other, const Place& placeOfOther) const {
    bool touched = false;
    btTransform there = toBullet(placeOfOther);
    visit(place, other.bounds(placeOfOther), [&](const btVector3* corners) {
        if (touched) return;
        std::array<btVector3, 3> points;
        for (int i = 0; i < 3; ++i) points[i] = toBullet(place.toWorld(fromBullet(corners[i]) * scale_));
        btTriangleShape triangle(points[0], points[1], points[2]);
        touched = convexOverlap(triangle, btTransform::getIdentity(), other.bullet(), there, other.rounding());
    });
    return touched || contains(place.toLocal(placeOfOther.position));
}

}

std::unique_ptr<Shape> makeBox(Vector3 size) { return std::make_unique<HullShape>(size); }
std::unique_ptr<Shape> makeCapsule(float radius, float height) { return std::make_unique<CapsuleShape>(radius, height); }
std::unique_ptr<Shape> makeHull(const CollisionMesh& mesh, Vector3 scale) {
    return std::make_unique<HullShape>(mesh.points(), scale);
}
std::unique_ptr<Shape> makeMesh(const Asset<CollisionMesh>& mesh, Vector3 scale) {
    return std::make_unique<MeshShape>(mesh, scale);
}

bool overlap(const Shape& a, const Place& placeOfA, const Shape& b, const Place& placeOfB) {
    auto* meshA = dynamic_cast<const MeshShape*>(&a);
    auto* meshB = dynamic_cast<const MeshShape*>(&b);
    if (meshA && meshB) return false;
    if (meshA) return meshA->touches(placeOfA, b, placeOfB);
    if (meshB) return meshB->touches(placeOfB, a, placeOfA);
    return convexOverlap(a.bullet(), toBullet(placeOfA), b.bullet(), toBullet(placeOfB), a.rounding() + b.rounding());
}

}
