#include "tools/builder/map/flatParts.h"

#include <gtest/gtest.h>

#include <functional>

namespace tess::builder {

using Light = std::function<int(Vector2)>;

// Triangles for the tops of the cubes in rows; a space is a gap, and a digit is the cube's tile.
static size_t trianglesOf(const std::vector<std::string>& rows, const Light& lightAt = [](Vector2) { return 255; }) {
    std::vector<CardVertex> triangles;
    for (size_t z = 0; z < rows.size(); ++z) {
        for (size_t x = 0; x < rows[z].size(); ++x) {
            if (rows[z][x] == ' ') continue;
            for (Vector2 corner : {Vector2(0, 0), {0, 1}, {1, 1}, {1, 1}, {1, 0}, {0, 0}}) {
                const Vector2 place = corner + Vector2(x, z);
                const auto light = uint8_t(lightAt(place));
                triangles.push_back(
                    {{place.x, 0, place.y}, corner, float(rows[z][x] - '0'), {0, 127, 0}, 0, {light, light, light, 255}});
            }
        }
    }
    return joinTriangles(triangles).triangles.size() / 3;
}

TEST(flatParts, haveNoMoreTrianglesThanOutlineAndTilesNeed) {
    EXPECT_EQ(trianglesOf({"1111", "1111", "1111"}), 2u);
    EXPECT_EQ(trianglesOf({"1111", "1 11", "1111"}), 8u);
    EXPECT_EQ(trianglesOf({"1122"}), 4u);
    EXPECT_EQ(trianglesOf({"1 ", " 1"}), 4u);
}

TEST(flatParts, joinWhereLightFallsEvenly) {
    EXPECT_EQ(trianglesOf({"1111", "1111"}, [](Vector2 place) { return 200 - int(16 * place.x + 9 * place.y); }), 2u);
    EXPECT_EQ(trianglesOf({"1111", "1111"}, [](Vector2 place) { return place.x > 2 ? 150 : 200; }), 6u);
    // The edge of a shadow that falls slantwise.
    EXPECT_LE(trianglesOf({"1111", "1111", "1111", "1111"}, [](Vector2 place) { return place.x + place.y > 4 ? 150 : 200; }),
              8u);
}

}
