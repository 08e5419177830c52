/*
 * Checks how light spreads through the cubes of a world and how meshes take it into their vertex
 * colors. Maps are filled by hand, sent through lit, which calls lightWorld, and then read cell by
 * cell; lightMesh is tried on a single face of five points.
 */
#include "game/world/vertexLight.h"
#include "tests/world/WorldTest.h"

namespace tess {

namespace {

// Both corners belong to the filled box.
void fill(CubeGrid& grid, Cell from, Cell to, int type) {
    for (int y = from.y; y <= to.y; ++y) {
        for (int z = from.z; z <= to.z; ++z) {
            for (int x = from.x; x <= to.x; ++x) grid.set(x, y, z, type);
        }
    }
}

CubeWorld lit(MapFile map, std::vector<CubeLight> lights = {}, int sky = brightestSky) {
    // Writing and reading the map gives the world the block kinds of testKit, which decide what
    // light passes through.
    CubeWorld world = worldOf(std::move(map));
    lightWorld(world, CubeSets(world), lights, sky);
    return world;
}

int sunAt(const CubeWorld& world, int x, int y, int z) { return world.sunLight.get(x, y, z); }

}

TEST(lighting, sunFallsDownAndSpreadsUnderARoof) {
    MapFile map = emptyMap(32, 16, 32);
    fill(map.world.grid, {0, 0, 0}, {31, 3, 31}, 3);
    fill(map.world.grid, {11, 6, 0}, {31, 6, 31}, 3);    // the roof
    map.world.grid.set(5, 8, 5, 3, 2);                   // a shaped cube lets the sun through
    map.world.grid.set(7, 8, 5, 64);                     // glass, too
    CubeWorld world = lit(std::move(map));

    for (int x : {1, 5, 7, 10}) EXPECT_EQ(sunAt(world, x, 4, 5), 240);
    EXPECT_EQ(sunAt(world, 5, 3, 5), 0);
    // Light loses 16 with each cube, so the full 240 lasts 15 steps: x = 11 has 224 and x = 25 has
    // 0.
    for (int step = 1; step <= 15; ++step) EXPECT_EQ(sunAt(world, 10 + step, 5, 16), 240 - 16 * step);
    EXPECT_EQ(sunAt(world, 12, 7, 5), 240);    // on the roof
    EXPECT_EQ(sunAt(world, 0, 9, 5), 0);       // the outermost columns have no sun of their own
}

TEST(lighting, aMoonIsDimAndReachesLessFar) {
    MapFile map = emptyMap(32, 16, 32);
    fill(map.world.grid, {0, 0, 0}, {31, 3, 31}, 3);
    fill(map.world.grid, {11, 6, 0}, {31, 6, 31}, 3);
    const CubeWorld world = lit(std::move(map), {}, 5);
    // A sky of 5 gives 5 * 16 = 80. Two cubes under the roof 48 are left, and at x = 16, six steps
    // in, nothing.
    EXPECT_EQ(sunAt(world, 10, 4, 5), 80);
    EXPECT_EQ(sunAt(world, 12, 5, 16), 48);
    EXPECT_EQ(sunAt(world, 16, 5, 16), 0);
}

TEST(lighting, thingsLightUpWhatIsAroundThem) {
    MapFile map = emptyMap(48, 48, 48);
    fill(map.world.grid, {0, 0, 0}, {47, 47, 47}, 3);
    fill(map.world.grid, {2, 2, 2}, {20, 2, 2}, 0);    // a tunnel
    // A light belongs to the cube its position falls in without rounding, so 5.9 counts as 5.
    // Brightness above 1 ends at 240 as well, as the buried red of 3 shows, and the light at x =
    // 500 lies outside the map and is ignored.
    CubeLight lamp{{5.9f, 2, 2}, {1, 0.5f, 0, 1}}, buried{{30, 30, 30}, {3, 0, 0, 1}}, second{{7, 2, 2}, {0, 1, 0, 1}};
    CubeWorld world = lit(std::move(map), {lamp, buried, second, {{500, 2, 2}, {1, 1, 1, 1}}});
    EXPECT_EQ(world.lightR.get(5, 2, 2), 240);
    EXPECT_EQ(world.lightR.get(4, 2, 2), 224);
    EXPECT_EQ(world.lightR.get(5, 3, 2), 0);
    // 14 steps from the lamp: 240 - 14 * 16 = 16.
    EXPECT_EQ(world.lightR.get(19, 2, 2), 16);
    EXPECT_EQ(world.lightR.get(20, 2, 2), 0);
    // The brighter light wins and they don't add up: the second lamp is two cubes away and leaves
    // 240 - 32 = 208.
    EXPECT_EQ(world.lightG.get(5, 2, 2), 208);    // more than its own 112
    EXPECT_EQ(world.lightB.get(5, 2, 2), 0);
    EXPECT_EQ(world.lightR.get(30, 30, 30), 240);    // a thing lights its own cube, whatever that is
}

TEST(lighting, cornersTakeTheLightOfTheCubesAroundThem) {
    MapFile map = emptyMap(16, 16, 16);
    fill(map.world.grid, {0, 0, 0}, {15, 3, 15}, 3);
    map.world.grid.set(6, 4, 5, 3);    // stands at the +x side of (5, 3, 5)
    CubeWorld world = lit(std::move(map));

    MeshArrays face;    // the top of the cube (5, 3, 5)
    // Four corners of the top face and its middle, which has to get a value between those of the
    // corners.
    face.positions = {{4.5f, 3.5f, 4.5f}, {4.5f, 3.5f, 5.5f}, {5.5f, 3.5f, 5.5f}, {5.5f, 3.5f, 4.5f}, {5, 3.5f, 5}};
    face.normals.assign(5, up);
    face.triangles = {0, 1, 2, 2, 3, 0, 0, 1, 4};
    // With 0 the face takes one light for all its points; with 2, below, each corner has its own.
    lightMesh(face, world, Cell(0), 0);
    for (Color32 color : face.colors) EXPECT_EQ(color, (Color32{240, 240, 240, 255}));
    lightMesh(face, world, Cell(0), 2);
    EXPECT_EQ(face.colors[0], (Color32{252, 252, 252, 252}));
    // Two of three cubes give light: 252 * 2 / 3 = 168.
    EXPECT_EQ(face.colors[2], (Color32{168, 168, 168, 252}));    // one of its three cubes is solid
    // Halfway between 252 and 168.
    EXPECT_EQ(face.colors[4], (Color32{210, 210, 210, 252}));    // in the middle

    for (Vector3& normal : face.normals) normal = normalized({0, 1, 1});    // a slope has one light
    lightMesh(face, world, Cell(0), 2);
    EXPECT_EQ(face.colors[0], face.colors[2]);
}

}
