/*
 * Turns the bytes of a map into cubes, physics, light and meshes. The three loaders share load(),
 * which swaps in the parsed cubes and drops the old meshes, and then run the steps they need. The
 * order matters: the physics and the light read gameItems, and the meshes are lit from the cube
 * world after its light is computed.
 */
#include "game/world/WorldCubes.h"

#include "engine/base/Log.h"
#include "engine/graphics/drawing.h"
#include "engine/scene/World.h"
#include "game/world/BlockScript.h"
#include "game/world/CubeGen.h"
#include "game/world/ItemPropsScript.h"
#include "game/world/MapFile.h"
#include "game/world/WorldHolderScript.h"
#include "game/world/cubePhysics.h"
#include "game/world/lighting.h"
#include "game/world/vertexLight.h"

namespace tess {

void WorldCubes::describe(Describe<WorldCubes>& world) {
    world.method("Rephys", &WorldCubes::Rephys).method("RepairLostGIS", &WorldCubes::RepairLostGIS);
}

void WorldCubes::start() {
    // A world that is already loaded keeps its item ids, which come from cells. Otherwise the
    // items found below get their list index as id.
    if (!gameItems.empty() || sizeX) return;
    gameItems = object().getAllBelow<ItemPropsScript>(true);
    for (size_t i = 0; i < gameItems.size(); ++i) gameItems[i]->id = int(i);
}

int WorldCubes::LoadWorld(ByteView bytes) {
    int result = load(bytes, false);
    Move();
    Calc();
    CalculateLight();
    RedrawWorld();
    return result;
}

int WorldCubes::LoadWorldCubes(ByteView bytes) {
    int result = load(bytes, true);
    Calc();
    CalculateLight();
    RedrawWorld();
    return result;
}

int WorldCubes::LoadWorldPhys(ByteView bytes) {
    int result = load(bytes, true);
    // The items must be collected before Move() and Calc(), which both read this list.
    gameItems = object().getAllBelow<ItemPropsScript>();
    Move();
    Calc();
    return result;
}

int WorldCubes::load(ByteView bytes, bool skipItems) {
    logInfo("LoadWorld length: " + std::to_string(bytes.size()));
    // Parsing comes before anything is destroyed, so bytes that make readMap throw leave the
    // present world standing. Damaged records are only logged, and loading goes on.
    MapFile map = readMap(bytes, CubeGen::ASS->kinds());
    if (!map.damage.empty()) logError("the map's records are damaged: " + map.damage);
    for (const Ref<BlockScript>& block : blocks_) {
        if (block) block->object().setActive(false);
        if (block) destroy(block->object());
    }
    // Assigns only the CubeWorld base; the component's own members stay.
    static_cast<CubeWorld&>(*this) = std::move(map.world);
    // One slot for each column of 16 × 16 cells, counted along z first. A map of 64 × 48 has 4 × 3
    // = 12 slots, and column (2, 1) is slot 2 × 3 + 1 = 7.
    blocks_.assign(size_t(sizeX / 16) * (sizeZ / 16), {});
    if (!skipItems) createItems(map);
    return map.isAlmostEmpty;
}

Ref<WorldHolderScript> WorldCubes::holder() const {
    // An edited tree belongs to no scene, so the holder is searched for below its root.
    return object().scene() ? world().first<WorldHolderScript>() : object().root().getBelow<WorldHolderScript>();
}

void WorldCubes::Move() {
    if (auto scene = holder()) scene->gameItems = gameItems;
}

void WorldCubes::Calc() {
    if (object().scene()) return;
    std::vector<ItemPhys> items;
    for (const Ref<ItemPropsScript>& item : gameItems) items.push_back({cellOfItem(item->id), item->phys});
    holder()->physAreas = bakePhysics(*this, items);
}

void WorldCubes::CalculateLight() {
    std::vector<CubeLight> lights;
    for (const Ref<ItemPropsScript>& item : gameItems) {
        if (item) lights.push_back({item->transform().position(), item->lightColor});
    }
    lightWorld(*this, CubeSets(*this), lights);
}

void WorldCubes::RedrawWorld() {
    CubeSets cubes(*this);
    GeometryGenerator generator(*this, cubes);
    // A map of separate cubes is a small file, but its meshes could fill the memory.
    constexpr size_t mostVertices = 16'000'000;
    size_t vertices = 0;
    for (int x = 0; x < sizeX / 16; ++x) {
        for (int z = 0; z < sizeZ / 16; ++z) {
            GeometryGenerator::Meshes meshes = generator.build(x, z);
            bool isEmpty = true;
            for (int i = 0; i < cubeMeshCount; ++i) {
                isEmpty &= meshes[i].positions.empty();
                vertices += meshes[i].positions.size();
                if (CubeMesh(i) == CubeMesh::lava) continue;    // lava glows by itself
                bool isShaded = CubeMesh(i) == CubeMesh::solid || CubeMesh(i) == CubeMesh::moreSolid;
                lightMesh(meshes[i], *this, {x * 16, 0, z * 16}, isShaded ? qualityLevel() : 0);
            }
            // The total is checked after each column, so building stops at the first one that
            // exceeds the limit.
            if (vertices > mostVertices) throw std::runtime_error("the map has too many faces to be shown");
            Ref<BlockScript>& block = blocks_[size_t(x) * (sizeZ / 16) + z];
            // A column without faces gives up its object; others reuse theirs if they have one.
            if (isEmpty) {
                if (block) destroy(block->object());
                block = nullptr;
                continue;
            }
            if (!block) block = place(CubeGen::ASS->blockTemplate, {x * 16, 0, z * 16}).get<BlockScript>();
            block->RefreshMeshes(std::move(meshes), *CubeGen::ASS);
        }
    }
}

void WorldCubes::Rephys() {
    for (const Ref<ItemPropsScript>& item : holder()->gameItems) {
        // Kinds up to solid are left out here, whereas RepairLostGIS() enters the kind of each
        // item it finds.
        if (item && item->phys > CubePhys::solid) holder()->physAreas->set(cellAt(item->transform().position()), item->phys);
    }
}

void WorldCubes::RepairLostGIS() {
    auto scene = holder();
    scene->gameItems = object().getAllBelow<ItemPropsScript>(true);
    for (const Ref<ItemPropsScript>& item : scene->gameItems) scene->physAreas->set(cellOfItem(item->id), item->phys);
}

}
