/*
 * Fills the table of cube types from the cubes and items of a kit's file. setCubes and setItems
 * both write to blockTypes, so for a number that both use, the later call wins. DoAtlas then
 * replaces the tiles of plain visible cubes with numbers counted up in cube order.
 */
#include "game/world/CubeGenAssets.h"

#include "engine/graphics/Material.h"

namespace tess {

void CubeGenAssets::Cube::describe(Describe<Cube>& cube) {
    cube.field("number", &Cube::number).field("name", &Cube::name).field("tile", &Cube::tile).field("atlas", &Cube::atlas);
}

void CubeGenAssets::Item::describe(Describe<Item>& item) {
    item.field("number", &Item::number).field("template", &Item::original);
}

void CubeGenAssets::describe(Describe<CubeGenAssets>& kit) {
    kit.field("cubesMat", &CubeGenAssets::cubesMat)
        .field("waterAnimMat", &CubeGenAssets::waterAnimMat)
        .field("lavaMat", &CubeGenAssets::lavaMat)
        .field("blockTemplate", &CubeGenAssets::blockTemplate)
        .property("cube", &CubeGenAssets::cubes, &CubeGenAssets::setCubes)
        .property("item", &CubeGenAssets::items, &CubeGenAssets::setItems);
}

void CubeGenAssets::setCubes(List<Cube> cubes) {
    // Type 0 marks a cube, and itemId then holds its tile.
    for (const Cube& cube : cubes) blockTypes[cube.number] = {0, cube.tile, cube.atlas};
    cubes_ = std::move(cubes);
}

List<CubeGenAssets::Item> CubeGenAssets::items() const {
    List<Item> items;
    for (size_t i = 0; i < gameItemsGO.size(); ++i) {
        if (gameItemsGO[i]) items.push_back({int(i), gameItemsGO[i]});
    }
    return items;
}

// Item 7 goes into gameItemsGO[7] and takes cube 155 + 7 = 162. In a table of 512 types, items
// from 357 on have no cube.
void CubeGenAssets::setItems(List<Item> items) {
    for (Item& item : items) {
        if (item.number < 0 || item.number >= 512) throw std::out_of_range("map items have the numbers 0 to 511");
        if (item.number >= int(gameItemsGO.size())) gameItemsGO.resize(size_t(item.number) + 1);
        gameItemsGO[item.number] = std::move(item.original);
        // Cube 256 is an ordinary solid cube.
        if (int cube = firstItemCube + item.number; cube < int(blockTypes.size()) && cube != 256)
            blockTypes[cube] = {1, item.number, 0};
    }
}

// Cubes with a negative itemId keep it and only reserve tiles. If cube 0 has a negative atlas,
// cubes 1 and 3 are plain and cube 2 has itemId -1, then cubes 1 and 3 get tiles 1 and 4, as cube
// 2 takes up two.
void CubeGenAssets::DoAtlas() {
    constexpr int atlasSize = 64;
    int next = 0;
    for (int cube = 0; cube < int(blockTypes.size()); ++cube) {
        BlockType& block = blockTypes[cube];
        if (block.type != 0) continue;
        int tile = cube % atlasSize == 0 ? 0 : next;
        if (block.itemId < 0) {
            next = tile + (block.itemId == -3 || block.itemId == -4 ? 1 : 2);
        } else if (block.atlas < 0) {
            next = tile + (cube == 0);
        } else {
            block.itemId = tile % atlasSize;
            block.atlas = cube / atlasSize;
            next = tile + 1;
        }
    }
}

}
