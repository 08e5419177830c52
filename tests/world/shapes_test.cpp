/*
 * Checks the geometry of the cube shapes by measuring it instead of comparing it with stored
 * points. Each shape has seven parts, one for each side and an inner one, and ids from 4 on come
 * in groups of four turns. Volume and summed area show whether a solid is closed, and the sides it
 * covers show which way it is turned.
 */
#include "game/world/Side.h"
#include "game/world/shapes/CubeShape.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <tuple>

namespace tess {

// Each solid is closed, faces outwards and has the size it should have.
TEST(CubeShape, allAreWholeSolids) {
    // The first four ids are shapes of their own. Behind them each value stands for four turned
    // ids: 17 gives 17 / 4 - 1 = 3, so 0.75.
    const float volumes[] = {1, 0.5f, 0.5f, 0.25f};
    const float turnedVolumes[] = {0.5f, 0.5f, 0.5f, 0.75f, 0.5f, 0.25f, 0.75f, 0.25f, 0.75f, 0.75f, 0.6667f};
    for (int id = 0; id < CubeShape::count; ++id) {
        SCOPED_TRACE(id);
        const CubeShape& shape = CubeShape::of(id);
        float volume = 0;
        for (int part = 0; part < 7; ++part) {
            const auto& [points, normals, uvs, triangles] = shape.parts[part];
            EXPECT_EQ(points.size(), normals.size());
            EXPECT_EQ(points.size(), uvs.size());
            ASSERT_TRUE(std::all_of(triangles.begin(), triangles.end(), [&](uint32_t i) { return i < points.size(); }));
            for (size_t i = 0; i < triangles.size(); i += 3) {
                Vector3 a = points[triangles[i]], b = points[triangles[i + 1]], c = points[triangles[i + 2]];
                Vector3 out = glm::cross(b - a, c - a);
                // Adds the signed volume of the tetrahedron between the origin and the triangle.
                // Over a closed surface facing outwards the sum is the volume of the solid.
                volume += glm::dot(a, out) / 6;
                EXPECT_GT(glm::dot(normals[triangles[i]], normalized(out)), 0.99f);
                // The inner part may face any way, but the others have to lie in the plane of
                // their side, 0.5 from the middle.
                if (part == CubeShape::inner) continue;
                Vector3 side = Side::offset[part];
                EXPECT_GT(glm::dot(normalized(out), side), 0.99f);
                EXPECT_NEAR(glm::dot(a, side), 0.5f, 1e-6f);
            }
        }
        // Where a face is missing or turned, the others don't cancel out.
        Vector3 area(0);
        for (const ShapePart& part : shape.parts) {
            for (size_t i = 0; i < part.triangles.size(); i += 3) {
                Vector3 a = part.points[part.triangles[i]], b = part.points[part.triangles[i + 1]],
                        c = part.points[part.triangles[i + 2]];
                area += glm::cross(b - a, c - a);
            }
        }
        // The area vectors of a closed surface add up to zero, so a missing or turned face leaves
        // a rest.
        EXPECT_LT(glm::length(area), 1e-5f);
        EXPECT_NEAR(volume, id < 4 ? volumes[id] : turnedVolumes[id / 4 - 1], 1e-4f);
    }
}

TEST(CubeShape, turnsBy90Then270Then180) {
    // Adds up the triangles on each side and takes a side as covered at nearly 1, which leaves
    // room for rounding. Starting at front leaves out the bottom, which a slope covers too.
    auto whole = [](int id) {    // the sides that it covers entirely
        std::vector<int> sides;
        for (int side = Side::front; side < Side::count; ++side) {
            const ShapePart& part = CubeShape::of(id).parts[side];
            float area = 0;
            for (size_t i = 0; i < part.triangles.size(); i += 3) {
                Vector3 a = part.points[part.triangles[i]], b = part.points[part.triangles[i + 1]],
                        c = part.points[part.triangles[i + 2]];
                area += glm::length(glm::cross(b - a, c - a)) / 2;
            }
            if (area > 0.999f) sides.push_back(side);
        }
        return sides;
    };
    // The first ids of those groups whose shapes cover exactly one upright side, so that side
    // tells the turn.
    for (int first : {4, 8, 12, 28, 36, 44}) {
        SCOPED_TRACE(first);
        for (auto [turn, side] : {std::pair{0, Side::back}, {1, Side::left}, {2, Side::right}, {3, Side::front}})
            EXPECT_EQ(whole(first + turn), std::vector<int>{side});
    }
    // The texture turns with the shape, but for the whole bottom of a slope.
    EXPECT_EQ(CubeShape::of(37).parts[Side::back].uvs[1], Vector2(0.062f, -0.125f));
    EXPECT_EQ(CubeShape::of(37).parts[Side::back].points[1], Vector3(0.5f, 0, -0.5f));
    EXPECT_EQ(CubeShape::of(5).parts[Side::bottom].points, CubeShape::of(4).parts[Side::bottom].points);
    // Ids wrap around after the last shape, so 48 is the same object as 0.
    EXPECT_EQ(&CubeShape::of(48), &CubeShape::of(0));
    // Whether a neighbour of the same shape hides a side is kept per side and follows the turn.
    EXPECT_TRUE(CubeShape::of(25).likeNeighbourHides[Side::front]);
    EXPECT_FALSE(CubeShape::of(25).likeNeighbourHides[Side::right]);
}

}
