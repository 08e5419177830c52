#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"
#include "engine/physics/SphereCollider.h"
#include "tests/physics/PhysicsTest.h"

#include <algorithm>

using namespace tess;

namespace {

class QueriesTest : public PhysicsTest {
protected:
    static std::string names(const std::vector<Ref<Collider>>& found) {
        std::vector<std::string> names;
        for (const Ref<Collider>& collider : found) names.push_back(collider->object().name());
        std::sort(names.begin(), names.end());
        std::string text;
        for (const std::string& name : names) text += name + " ";
        return text;
    }
    static std::string names(std::span<const RayHit> hits) {
        std::string text;
        for (const RayHit& hit : hits) text += hit.collider->object().name() + " ";
        return text;
    }

    // A row of cubes along x as one mesh with its outer faces only, each a quad of two triangles.
    static Asset<Mesh> wall(int length) {
        std::vector<Vector3> points;
        std::vector<uint32_t> corners;
        auto quad = [&](Vector3 center, Vector3 right, Vector3 up) {
            uint32_t first = static_cast<uint32_t>(points.size());
            for (Vector3 corner : {-right - up, right - up, right + up, up - right})
                points.push_back(center + corner * 0.5f);
            for (uint32_t corner : {0, 1, 2, 0, 2, 3}) corners.push_back(first + corner);
        };
        for (int x = 0; x < length; ++x) {
            Vector3 center(x, 0, 0);
            quad(center + back / 2.f, tess::up, right);
            quad(center - back / 2.f, right, tess::up);
            quad(center + tess::up / 2.f, -back, right);
            quad(center - tess::up / 2.f, right, -back);
        }
        quad(-right / 2.f, -back, tess::up);
        quad(Vector3(length - 0.5f, 0, 0), tess::up, -back);
        return meshOf(std::move(points), std::move(corners));
    }
    static constexpr Vector3 back{0, 0, -1};
};

}

TEST_F(QueriesTest, ARayThatStartsInsideAColliderPassesIt) {
    solid("box", {0, 0, 0});
    solid<SphereCollider>("sphere", {0, 0, 0});
    solid<CapsuleCollider>("capsule", {0, 0, 0});
    solid<MeshCollider>("mesh", {0, 0, 0}).setMesh(wall(1));
    solid("behind", {0, 0, 5});
    auto hit = physics::raycast({0.1f, 0.1f, 0}, {0, 0, 2});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider->object().name(), "behind");
    EXPECT_NEAR(hit->distance, 4.5f, 1e-4f);
    EXPECT_EQ(hit->normal, Vector3(0, 0, -1));
    EXPECT_FALSE(physics::raycast({0.1f, 0.1f, 0}, {0, 0, 1}, 4.4f));
}

TEST_F(QueriesTest, RaysFindPointAndNormalOnEveryForm) {
    struct Case {
        std::function<void(Object&)> form;
        Vector3 from, direction, point, normal;
    };
    auto box = [](Object& object) { object.add<BoxCollider>().setSize({2, 2, 2}); };
    auto capsule = [](Object& object) { object.add<CapsuleCollider>().setAxis(Axis::x); };    // 2 long, 1 wide
    auto mesh = [](Object& object) { object.add<MeshCollider>().setMesh(wall(2)); };
    auto hull = [](Object& object) {
        auto& collider = object.add<MeshCollider>();
        collider.setConvex(true);
        collider.setMesh(wall(2));
    };
    const Case cases[] = {
        {box, {5000, 0.5f, 0}, {-1, 0, 0}, {1, 0.5f, 0}, {1, 0, 0}},
        {capsule, {5, 0, 0}, {-1, 0, 0}, {1, 0, 0}, {1, 0, 0}},
        {capsule, {0.3f, 9, 0}, {0, -1, 0}, {0.3f, 0.5f, 0}, {0, 1, 0}},
        {mesh, {1, 0, -4000}, {0, 0, 1}, {1, 0, -0.5f}, {0, 0, -1}},
        {mesh, {0.5f, 4, 0}, {0, -1, 0}, {0.5f, 0.5f, 0}, {0, 1, 0}},    // along the seam of two cubes
        {hull, {1, 4, 0}, {0, -1, 0}, {1, 0.5f, 0}, {0, 1, 0}},
        {[](Object& object) { object.add<SphereCollider>(); }, {0, -3, 0}, {0, 1, 0}, {0, -0.5f, 0}, {0, -1, 0}},
    };
    for (const Case& test : cases) {
        Object& target = object("target", {0, 0, 0});
        test.form(target);
        auto hit = physics::raycast(test.from, test.direction);
        ASSERT_TRUE(hit) << &test - cases;
        EXPECT_LT(glm::distance(hit->point, test.point), 2e-3f) << &test - cases;
        EXPECT_LT(glm::distance(hit->normal, test.normal), 1e-3f) << &test - cases;
        destroy(target);
        frame();
    }
}

TEST_F(QueriesTest, ARayThroughAWallOfCubesMeetsEachSurfaceOnce) {
    for (int i = 0; i < 3; ++i) solid<MeshCollider>("wall" + std::to_string(i), {0, 0, i * 3.f}, 8).setMesh(wall(5));
    solid("box", {2, 0, 20}, 8);
    // Through the middle of the quads, where both triangles of each are hit.
    EXPECT_EQ(names(physics::raycastAll({2, 0, -5}, {0, 0, 1}, 100, layerBit(8))), "wall0 wall1 wall2 box ");
    std::array<RayHit, 2> two;
    EXPECT_EQ(physics::raycastAll(two, {2, 0, -5}, {0, 0, 1}), 2u);
    EXPECT_EQ(names(two), "wall0 wall1 ");
}

TEST_F(QueriesTest, AColliderThatMovesAndChangesItsLayerIsFoundThere) {
    Object& box = solid("box", {0, 0, 5}, 8).object();
    EXPECT_TRUE(physics::raycast(zero, {0, 0, 1}, 10, layerBit(8)));
    box.transform().setPosition({9, 0, 5});
    box.setLayer(10);
    EXPECT_FALSE(physics::raycast(zero, {0, 0, 1}, 10, layerBit(8)));
    EXPECT_TRUE(physics::raycast({9, 0, 0}, {0, 0, 1}, 10, layerBit(10)));
}

TEST_F(QueriesTest, ASphereWithoutRadiusFindsWhatContainsThePoint) {
    solid<CapsuleCollider>("capsule", {0, 0, 0});
    solid<MeshCollider>("mesh", {0, 0, 0}).setMesh(wall(1));
    solid("box", {0.9f, 0, 0});
    EXPECT_EQ(names(physics::overlapSphere({0.1f, 0.1f, 0}, 0)), "capsule mesh ");
    EXPECT_EQ(names(physics::overlapSphere({0.1f, 0.1f, 0}, 0.35f)), "box capsule mesh ");
    EXPECT_EQ(names(physics::overlapSphere({0, 0.9f, 0}, 0)), "capsule ");
    EXPECT_TRUE(physics::anyInSphere({0, 2, 0}, 1.1f));
    EXPECT_FALSE(physics::anyInSphere({0, 2, 0}, 0.9f));
    EXPECT_TRUE(physics::anyInCapsule({-3, 1.4f, 0}, {3, 1.4f, 0}, 0.5f));
    EXPECT_FALSE(physics::anyInCapsule({-3, 1.6f, 0}, {3, 1.6f, 0}, 0.5f));
}

TEST_F(QueriesTest, TheNearestPointIsThatOfTheWorldAxisBounds) {
    BoxCollider& box = solid("box", {10, 0, 0});
    box.transform().setRotation({0, 45, 0});
    float half = std::sqrt(0.5f);
    EXPECT_LT(glm::distance(box.nearestPoint({0, 0.2f, 0}), Vector3(10 - half, 0.2f, 0)), 1e-5f);
    Vector3 corner(10 + half * 0.9f, 0, half * 0.9f);    // outside of the box, inside of its bounds
    EXPECT_EQ(box.nearestPoint(corner), corner);
}

TEST_F(QueriesTest, QueriesSeeTheseColliders) {
    struct Case {
        const char* what;
        std::function<void(BoxCollider&)> change;
        bool seen;
    };
    const Case cases[] = {
        {"as it is", [](BoxCollider&) {}, true},
        {"a trigger", [](BoxCollider& box) { box.setTrigger(true); }, true},
        {"for contacts only", [](BoxCollider& box) { box.contactsOnly = true; }, false},
        {"a zone", [](BoxCollider& box) { box.setTrigger(true), box.object().setLayer(zoneLayer); }, false},
        {"disabled", [](BoxCollider& box) { box.setEnabled(false); }, false},
        {"inactive", [](BoxCollider& box) { box.object().setActive(false); }, false},
        {"moved away", [](BoxCollider& box) { box.transform().setPosition({9, 9, 9}); }, false},
        {"made small", [](BoxCollider& box) { box.transform().setLocalScale(Vector3(0.1f)); }, false},
    };
    for (const Case& test : cases) {
        BoxCollider& box = solid("box", {0, 0, 0});
        EXPECT_TRUE(physics::raycast({0.3f, 5, 0}, {0, -1, 0}));
        test.change(box);
        EXPECT_EQ(physics::raycast({0.3f, 5, 0}, {0, -1, 0}, 10, allLayers).has_value(), test.seen) << test.what;
        EXPECT_EQ(physics::overlapSphere({0.3f, 0, 0}, 0.1f).size(), test.seen) << test.what;
        destroy(box.object());
        frame();
    }
}

TEST_F(QueriesTest, AMeshColliderTakesANewMesh) {
    MeshCollider& collider = solid<MeshCollider>("mesh", {0, 0, 0});
    auto seen = [&](float x) { return physics::raycast({x, 5, 0}, {0, -1, 0}).has_value(); };
    collider.setMesh(wall(2));
    EXPECT_TRUE(seen(1));
    collider.setMesh(nullptr);
    EXPECT_FALSE(seen(1));
    collider.setMesh(wall(1));
    EXPECT_TRUE(seen(0) && !seen(1));
    collider.transform().setLocalScale({-3, 1, 1});    // mirrored, it is still solid from outside
    EXPECT_TRUE(seen(-1) && seen(1.4f) && !seen(1.6f));
}

TEST_F(QueriesTest, AStoredCollisionMeshIsTheSameAndADamagedOneIsRefused) {
    Asset<Mesh> original = wall(50);
    std::vector<uint8_t> stored = CollisionMesh(original->positions(), original->triangles()).store();
    auto read = makeMesh(make<CollisionMesh>(std::span<const uint8_t>(stored)), one);
    for (float x = 0.25f; x < 49; ++x) EXPECT_TRUE(read->contains({x, 0, 0})) << x;
    EXPECT_FALSE(read->contains({50, 0, 0}));

    EXPECT_THROW(CollisionMesh(std::span(stored).first(stored.size() - 1)), std::runtime_error);
    stored.back() = 0x80;    // the last node jumps far behind the end
    EXPECT_THROW(CollisionMesh{std::span<const uint8_t>(stored)}, std::runtime_error);
    EXPECT_TRUE(CollisionMesh({{0, 0, 0}, {1, 0, 0}}, std::vector<uint32_t>{0, 1, 1}).empty()) << "no area, no triangle";
}
