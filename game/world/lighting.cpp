#include "game/world/lighting.h"

#include <algorithm>
#include <array>

namespace tess {

namespace {

constexpr int brightest = brightestSky;    // in steps of 16

// The cells at which light of each strength starts.
using Sources = std::array<std::vector<Cell>, brightest + 1>;

void fill(LightData& light, const CellSet& cells, int level) {
    for (int y = 0; y < cells.sizeY; ++y) {
        for (int z = 0; z < cells.sizeZ; ++z) {
            const uint64_t* row = cells.row(y, z);
            for (int word = 0; word < cells.words; ++word) {
                if (!row[word]) continue;
                for (int x = 0; x < 64; x += 16) {
                    if (auto part = uint16_t(row[word] >> x)) light.fill(word * 64 + x, y, z, part, level << 4);
                }
            }
        }
    }
}

// Finds the open neighbours of the front that light hasn't reached before.
void advance(const CellSet& front, const CellSet& open, CellSet& reached, CellSet& next) {
    for (int y = 0; y < open.sizeY; ++y) {
        for (int z = 0; z < open.sizeZ; ++z) {
            const uint64_t *from = front.row(y, z), *free = open.row(y, z);
            uint64_t *known = reached.row(y, z), *to = next.row(y, z);
            for (int word = 0; word < open.words; ++word) {
                uint64_t around = 0;
                for (int side = 0; side < Side::count; ++side) around |= front.beside(side, from + word);
                to[word] = around & free[word] & ~known[word];
                known[word] |= to[word];
            }
        }
    }
}

// Light loses one step with each cell, so the brightest light reaches each cell first.
void spread(LightData& light, const CellSet& open, CellSet front, CellSet reached, const Sources& sources,
            int first = brightest) {
    CellSet next = front;
    for (int level = first - 1; level > 0; --level) {
        advance(front, open, reached, next);
        for (Cell cell : sources[level]) {
            if (reached.has(cell)) continue;
            reached.add(cell);
            next.add(cell);
        }
        fill(light, next, level);
        std::swap(front, next);
    }
}

void lightFromSun(CubeWorld& world, const CellSet& open, int sky) {
    CellSet lit(world.sizeX, world.sizeY, world.sizeZ), shaded = lit, front = lit;
    // Leaves out the cells at the border of the world.
    int endX = std::min(world.sizeX / 16 * 16, world.sizeX - 1), endZ = std::min(world.sizeZ / 16 * 16, world.sizeZ - 1);
    std::vector<uint64_t> inner(lit.words);
    for (int x = 1; x < endX; ++x) inner[x >> 6] |= uint64_t(1) << (x & 63);

    for (int y = world.sizeY - 1; y >= 0; --y) {
        for (int z = 1; z < endZ; ++z) {
            const uint64_t* above = y == world.sizeY - 1 ? inner.data() : lit.row(y + 1, z);
            for (int word = 0; word < lit.words; ++word) {
                lit.row(y, z)[word] = above[word] & open.row(y, z)[word];
                shaded.row(y, z)[word] = inner[word] & ~lit.row(y, z)[word];
            }
        }
    }
    // Sunlight only spreads on from cells that are beside shade.
    for (int y = 0; y < world.sizeY; ++y) {
        for (int z = 1; z < endZ; ++z) {
            for (int word = 0; word < lit.words; ++word) {
                uint64_t shade = 0;
                for (int side = Side::front; side < Side::count; ++side)
                    shade |= shaded.beside(side, shaded.row(y, z) + word);
                front.row(y, z)[word] = lit.row(y, z)[word] & shade;
            }
        }
    }
    fill(world.sunLight, lit, sky);
    spread(world.sunLight, open, std::move(front), std::move(lit), {}, sky);
}

void lightFromThings(LightData& light, const CubeWorld& world, const CellSet& open, std::span<const CubeLight> lights,
                     float Color::* channel) {
    Sources sources;
    for (const CubeLight& thing : lights) {
        int level = int(clamp01(thing.color.*channel) * 255) >> 4;
        Cell cell = Cell(thing.position) & 255;
        if (world.IsInWorld(cell)) {
            sources[level].push_back(cell);
            continue;
        }
        for (Cell offset : Side::offset) {
            if (level > 1 && world.IsInWorld(cell + offset) && open.has(cell + offset))
                sources[level - 1].push_back(cell + offset);
        }
    }
    CellSet front(world.sizeX, world.sizeY, world.sizeZ);
    for (Cell cell : sources[brightest]) front.add(cell);
    fill(light, front, brightest);
    CellSet reached = front;
    spread(light, open, std::move(front), std::move(reached), sources);
}

}

void lightWorld(CubeWorld& world, const CubeSets& cubes, std::span<const CubeLight> lights, int sky) {
    for (LightData* light : {&world.sunLight, &world.lightR, &world.lightG, &world.lightB})
        *light = LightData(world.sizeX, world.sizeY, world.sizeZ);
    lightFromSun(world, cubes.open, sky);
    if (lights.empty()) return;
    lightFromThings(world.lightR, world, cubes.open, lights, &Color::r);
    lightFromThings(world.lightG, world, cubes.open, lights, &Color::g);
    lightFromThings(world.lightB, world, cubes.open, lights, &Color::b);
}

}
