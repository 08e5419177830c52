#include "samples/BattleGround.h"

#include "engine/assets/Bundle.h"
#include "engine/scene/World.h"
#include "game/world/WorldCubes.h"
#include "game/world/WorldHolderScript.h"
#include "game/world/cubePhysics.h"

namespace tess::samples {

namespace {

constexpr int air = 0, grass = 1, dirt = 2, stone = 3, planks = 4, brick = 5, sand = 9, log = 10, whiteBrick = 21,
              redRoof = 26, leaves = 65, glass = 64, water = 128;
constexpr int ground = 6;    // the first layer above it

}

void BattleGround::describe(Describe<BattleGround>&) {}

void BattleGround::created() {
    map_.world = CubeWorld(64, 32, 64);
    fill({0, 0, 0}, {63, ground - 2, 63}, dirt);
    fill({0, ground - 1, 0}, {63, ground - 1, 63}, grass);
    addHills();
    addHouse();
    addPool();
    Ref<WorldHolderScript> holder = get<WorldHolderScript>();
    holder->BuildWorld(writeMap(map_));
    holder->physAreas = bakePhysics(*world().first<WorldCubes>(), {});
    lay({44, 2, 16}, {44, ground - 1, 16}, CubePhys::ledder, "samples/battle/ladder");
    lay({14, ground, 40}, {20, ground, 52}, CubePhys::ice, "samples/battle/ice");
    lay({34, ground, 50}, {34, ground + 8, 50}, CubePhys::liftOn, "samples/battle/lift");

    BattleStart::created();
}

void BattleGround::fill(Cell from, Cell to, int type, int data) {
    for (int y = from.y; y <= to.y; ++y) {
        for (int z = from.z; z <= to.z; ++z) {
            for (int x = from.x; x <= to.x; ++x) map_.world.grid.set(x, y, z, type, data);
        }
    }
}

// Steps to climb, pillars to jump between, a wall around all of it.
void BattleGround::addHills() {
    for (int x : {0, 63}) fill({x, ground, 0}, {x, ground + 5, 63}, stone);
    for (int z : {0, 63}) fill({0, ground, z}, {63, ground + 5, z}, stone);
    for (int step = 0; step < 5; ++step) fill({4 + step * 2, ground, 4}, {14, ground + step, 12}, step == 4 ? grass : dirt);
    for (int pillar = 0; pillar < 4; ++pillar)
        fill({17 + pillar * 3, ground, 7}, {17 + pillar * 3, ground + 4, 8}, whiteBrick);
    for (Cell tree : {Cell(10, ground, 26), Cell(52, ground, 40), Cell(24, ground, 56)}) {
        fill(tree, tree + Cell(0, 4, 0), log);
        fill(tree + Cell(-2, 4, -2), tree + Cell(2, 5, 2), leaves);
        fill(tree + Cell(-1, 6, -1), tree + Cell(1, 6, 1), leaves);
    }
}

void BattleGround::addHouse() {
    fill({24, ground, 24}, {36, ground + 4, 34}, brick);
    fill({25, ground, 25}, {35, ground + 3, 33}, air);
    fill({25, ground - 1, 25}, {35, ground - 1, 33}, planks);
    fill({29, ground, 24}, {30, ground + 2, 24}, air);
    fill({36, ground, 28}, {36, ground + 1, 28}, air);    // a door as low as they come
    for (int x : {26, 33}) fill({x, ground + 1, 24}, {x + 1, ground + 2, 24}, glass);
    fill({23, ground + 5, 23}, {37, ground + 5, 35}, redRoof);
    fill({26, ground + 6, 26}, {34, ground + 6, 32}, redRoof);
}

void BattleGround::addPool() {
    fill({40, 1, 8}, {56, ground - 1, 24}, sand);
    fill({42, 2, 10}, {54, ground - 1, 22}, water, 7);
    fill({48, 2, 15}, {49, ground, 17}, stone);
}

// Kinds that maps have from their items.
void BattleGround::lay(Cell from, Cell to, CubePhys kind, const char* look) {
    Asset<Template> shown = findAsset<Template>(look);
    for (int y = from.y; y <= to.y; ++y) {
        for (int z = from.z; z <= to.z; ++z) {
            for (int x = from.x; x <= to.x; ++x) {
                get<WorldHolderScript>()->physAreas->set({x, y, z}, kind);
                copy(shown, Vector3(x, y, z));
            }
        }
    }
}

}
