#include "bench/Bench.h"
#include "game/world/GeometryGenerator.h"
#include "game/world/MapFile.h"
#include "game/world/lighting.h"
#include "game/world/vertexLight.h"

#include <cmath>

using namespace tess;
using namespace tess::bench;

namespace {

constexpr int grass = 1, dirt = 2, stone = 3, planks = 4, brick = 5, log = 10, glass = 64, leaves = 65, water = 128;
constexpr int slope = 4;

std::shared_ptr<const CubeKinds> kit() {
    List<BlockType> types(512);
    for (int type = 64; type < 75; ++type) types[type].atlas = 1;
    types[grass].itemId = -1;
    return std::make_shared<const CubeKinds>(types);
}

void fillBox(CubeGrid& grid, Cell from, Cell to, int type) {
    for (int y = from.y; y <= to.y; ++y) {
        for (int z = from.z; z <= to.z; ++z) {
            for (int x = from.x; x <= to.x; ++x) grid.set(x, y, z, type, 0);
        }
    }
}

// Hills with a lake and tunnels; a house with windows or a tree on every other plot.
Bytes landscape(int sizeX, int sizeY, int sizeZ) {
    MapFile map;
    map.world = CubeWorld(sizeX, sizeY, sizeZ);
    CubeGrid& grid = map.world.grid;
    auto heightAt = [&](int x, int z) {
        return int(30 + 6 * std::sin(x * 0.09) + 5 * std::cos(z * 0.07) + 3 * std::sin((x + z) * 0.21));
    };
    for (int x = 0; x < sizeX; ++x) {
        for (int z = 0; z < sizeZ; ++z) {
            int height = heightAt(x, z);
            for (int y = 0; y <= height; ++y) {
                bool isTunnel = y > 4 && std::sin(x * 0.2) + std::sin(y * 0.35) + std::sin(z * 0.17) > 1.9;
                if (!isTunnel) grid.set(x, y, z, y == height ? grass : y > height - 3 ? dirt : stone);
            }
            for (int y = height + 1; y < 24; ++y) grid.set(x, y, z, water, 7);
        }
    }
    for (int x = 8; x + 16 < sizeX; x += 16) {
        for (int z = 8; z + 16 < sizeZ; z += 16) {
            Cell at(x, heightAt(x + 4, z + 4), z);
            if ((x + z) / 16 % 2) {
                fillBox(grid, at, at + Cell(8, 6, 8), brick);
                fillBox(grid, at + Cell(1, 1, 1), at + Cell(7, 5, 7), 0);
                fillBox(grid, at + Cell(1, 0, 1), at + Cell(7, 0, 7), planks);
                fillBox(grid, at + Cell(0, 2, 3), at + Cell(0, 3, 5), glass);
                fillBox(grid, at + Cell(3, 1, 0), at + Cell(4, 3, 0), 0);
                for (int i = 0; i <= 8; ++i) grid.set(at.x + i, at.y + 7, at.z, stone, slope);
            } else {
                fillBox(grid, at + Cell(2, 4, 2), at + Cell(6, 7, 6), leaves);
                fillBox(grid, at + Cell(4, 1, 4), at + Cell(4, 5, 4), log);
            }
        }
    }
    return writeMap(map);
}

struct Build {
    Build(int sizeX, int sizeY, int sizeZ) : bytes(landscape(sizeX, sizeY, sizeZ)) {}

    const Bytes bytes;
    const std::shared_ptr<const CubeKinds> kinds = kit();
    CubeWorld world;
    std::unique_ptr<CubeSets> cubes;
    std::vector<GeometryGenerator::Meshes> columns;

    void read() { world = readMap(bytes, kinds).world; }
    void light() {
        CubeLight lamp{{40, 40, 40}, {1, 0.8f, 0.5f, 1}};
        cubes = std::make_unique<CubeSets>(world);
        lightWorld(world, *cubes, {&lamp, 1});
    }
    void mesh() {
        columns.clear();
        GeometryGenerator generator(world, *cubes);
        for (int x = 0; x < world.sizeX / 16; ++x) {
            for (int z = 0; z < world.sizeZ / 16; ++z) columns.push_back(generator.build(x, z));
        }
    }
    void lightMeshes() {
        for (size_t i = 0; i < columns.size(); ++i) {
            Cell corner(int(i) / (world.sizeZ / 16) * 16, 0, int(i) % (world.sizeZ / 16) * 16);
            for (MeshArrays& mesh : columns[i]) lightMesh(mesh, world, corner, 2);
        }
    }
    void all() {
        read();
        light();
        mesh();
        lightMeshes();
    }
};

Build& build() {
    static Build& build = *new Build(128, 96, 128);
    return build;
}

const Bench whole("world of 128 x 96 x 128 cubes, bytes to lit meshes",
                  [] { return Row{medianMilliseconds([] { build().all(); }), "ms", 150}; });
// How its time is spent: the aims are shares of it.
const Bench read("world of 128 x 96 x 128 cubes, 1 read",
                 [] { return Row{medianMilliseconds([] { build().read(); }), "ms", 150, 0.3}; });
const Bench light("world of 128 x 96 x 128 cubes, 2 light", [] {
    build().read();
    return Row{medianMilliseconds([] { build().light(); }), "ms", 150, 0.2};
});
const Bench mesh("world of 128 x 96 x 128 cubes, 3 meshes", [] {
    build().read();
    build().light();
    return Row{medianMilliseconds([] { build().mesh(); }), "ms", 150, 0.25};
});
const Bench lightMeshes("world of 128 x 96 x 128 cubes, 4 light on meshes", [] {
    build().read();
    build().light();
    build().mesh();
    return Row{medianMilliseconds([] { build().lightMeshes(); }), "ms", 150, 0.25};
});
const Bench large("world of 224 x 125 x 224 cubes, per million cubes", [] {
    auto perMillion = [](Build& build) {
        return medianMilliseconds([&] { build.all(); }) /
               (double(build.world.sizeX * build.world.sizeY * build.world.sizeZ) / 1e6);
    };
    Build large(224, 125, 224);
    return Row{perMillion(large), "ms", perMillion(build()), 1.2};
});

}
