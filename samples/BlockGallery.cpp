#include "samples/BlockGallery.h"

#include "engine/scene/Object.h"
#include "game/world/CubeGenAssets.h"
#include "game/world/WorldHolderScript.h"
#include "game/world/shapes/CubeShape.h"

namespace tess::samples {

namespace {

constexpr int grass = 1, dirt = 2, stone = 3, planks = 4, glass = 64, water = 128, lava = 129, hotRock = 256;
constexpr int firstItem = 155, torch = 31;
constexpr int ground = 4;

}

void BlockGallery::describe(Describe<BlockGallery>&) {}

void BlockGallery::start() {
    map_.world = CubeWorld(80, 20, 64);
    fill({0, 0, 0}, {79, 2, 63}, dirt);
    fill({0, ground - 1, 0}, {79, ground - 1, 63}, grass);
    for (int x : {0, 79}) fill({x, ground, 0}, {x, ground + 1, 63}, stone);
    for (int z : {0, 63}) fill({0, ground, z}, {79, ground + 1, z}, stone);
    addCubes();
    addShapes();
    addPools();
    addCave();
    get<WorldHolderScript>()->BuildWorld(writeMap(map_));
}

void BlockGallery::fill(Cell from, Cell to, int type, int data) {
    for (int y = from.y; y <= to.y; ++y) {
        for (int z = from.z; z <= to.z; ++z) {
            for (int x = from.x; x <= to.x; ++x) map_.world.grid.set(x, y, z, type, data);
        }
    }
}

// In rows, each a small heap.
void BlockGallery::addCubes() {
    int place = 0;
    for (const auto& cube : get<WorldHolderScript>()->ASS->cubes()) {
        if (cube.number == water || cube.number == lava) continue;
        Cell at(4 + place % 18 * 4, ground, 4 + place / 18 * 4);
        fill(at, at + Cell(1, 1, 0), cube.number);
        map_.world.grid.set(at.x, at.y, at.z + 1, cube.number);
        ++place;
    }
}

// Each alone on a plinth, the four ways that a solid can be turned side by side.
void BlockGallery::addShapes() {
    for (int shape = 1; shape < CubeShape::count; ++shape) {
        Cell at(4 + shape / 4 * 4, ground, 22 + shape % 4 * 4);
        fill(at, at, stone);
        fill(at + Cell(0, 2, 0), at + Cell(0, 2, 0), planks, shape);
    }
}

// Shapes and glass in water, water that steps down from a full cube to none, a fall, and lava with hot rocks.
void BlockGallery::addPools() {
    fill({56, 1, 22}, {73, ground - 1, 38}, stone);
    fill({58, 2, 24}, {71, ground - 1, 29}, water, 7);
    for (int shape : {2, 4, 12, 20, 24, 36, 44}) map_.world.grid.set(58 + shape / 4, ground - 1, 26, stone, shape);
    fill({70, 2, 25}, {70, ground, 28}, glass);
    for (int level = 0; level <= 7; ++level) fill({58 + level, ground, 31}, {58 + level, ground, 32}, water, level);
    fill({68, ground, 31}, {70, ground + 4, 32}, stone);
    fill({67, ground, 31}, {67, ground + 4, 32}, water, 7);
    fill({58, 2, 34}, {71, ground - 1, 37}, lava);
    for (int x : {60, 64, 69}) fill({x, 2, 35}, {x + 1, ground - 1, 35}, hotRock);
}

// Daylight fades on the way in; a torch lights the end.
void BlockGallery::addCave() {
    fill({4, ground, 44}, {40, ground + 6, 58}, stone);
    fill({4, ground, 47}, {36, ground + 3, 55}, 0);
    map_.world.grid.set(30, ground, 51, firstItem + torch);
    for (int x : {12, 20}) fill({x, ground, 49}, {x, ground + 3, 49}, planks, 3);
}

}
