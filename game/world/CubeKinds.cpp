/*
 * Works out for each cube type how it is drawn, which mesh and tiles it gets and which item it
 * stands for. The constructor first copies draw type and physics from ranges and then adds what
 * the kit's blockTypes say; this order matters, since meshOf needs the draw type. tileCorner turns
 * a tile number into texture coordinates.
 */
#include "game/world/CubeKinds.h"

#include "game/world/Side.h"

#include <stdexcept>

namespace tess {

namespace {

struct Range {
    int from, to;
    CubeDrawTypes drawType;
    CubePhys phys;
};
constexpr Range ranges[] = {
    {1, 63, CubeDrawTypes::solid, CubePhys::solid},  {64, 74, CubeDrawTypes::transparent, CubePhys::solid},
    {75, 95, CubeDrawTypes::solid, CubePhys::solid}, {128, 128, CubeDrawTypes::water, CubePhys::water},
    {129, 129, CubeDrawTypes::lava, CubePhys::lava}, {130, 153, CubeDrawTypes::solid, CubePhys::solid},
    {256, 256, CubeDrawTypes::solid, CubePhys::lava}};
// ranges goes up to type 256, so a kit needs at least 257 entries.
constexpr int leastCount = 257;

// Tiles of cubes whose top, sides and bottom differ.
constexpr uint8_t sideTiles[][3] = {{0, 0, 0}, {1, 2, 3}, {15, 16, 15}, {36, 37, 21}, {36, 38, 3}};

// A negative itemId picks a row: -3 gives 36 for the top, 37 for the sides and 21 for the bottom.
// Side::count is treated like the top, and unknown rows give tile 0.
uint8_t tileOf(const BlockType& block, int side) {
    if (block.itemId >= 0) return uint8_t(block.itemId & 63);
    size_t row = -size_t(block.itemId);
    int column = side == Side::top || side == Side::count ? 0 : side == Side::bottom ? 2 : 1;
    return row < std::size(sideTiles) ? sideTiles[row][column] : 0;
}

// The atlas has to suit the draw type, or the cube gets no mesh: a solid one needs 0 or 2, a
// transparent one 1. Water takes any atlas.
CubeMesh meshOf(CubeDrawTypes drawType, int atlas) {
    switch (drawType) {
    case CubeDrawTypes::solid: return atlas == 0 ? CubeMesh::solid : atlas == 2 ? CubeMesh::moreSolid : CubeMesh::none;
    case CubeDrawTypes::transparent: return atlas == 1 ? CubeMesh::transparent : CubeMesh::none;
    case CubeDrawTypes::lava: return atlas == -2 ? CubeMesh::lava : CubeMesh::none;
    case CubeDrawTypes::water: return CubeMesh::water;
    case CubeDrawTypes::none: break;
    }
    return CubeMesh::none;
}

}

void BlockType::describe(Describe<BlockType>& block) {
    block.field("type", &BlockType::type).field("itemId", &BlockType::itemId).field("atlas", &BlockType::atlas);
}

CubeKinds::CubeKinds(const List<BlockType>& blockTypes) : kinds_(mostCount), count_(int(blockTypes.size())) {
    if (count() < leastCount || count() > mostCount)
        throw std::out_of_range("a block kit has " + std::to_string(leastCount) + " to " + std::to_string(mostCount) +
                                " types of cubes, not " + std::to_string(count()));
    for (const Range& range : ranges) {
        for (int type = range.from; type <= range.to; ++type) {
            kinds_[type].drawType = range.drawType;
            kinds_[type].phys = range.phys;
        }
    }
    for (int type = 0; type < count(); ++type) {
        const BlockType& block = blockTypes[type];
        Kind& kind = kinds_[type];
        kind.mesh = meshOf(kind.drawType, block.atlas);
        for (int side = 0; side <= Side::count; ++side) kind.tiles[side] = tileOf(block, side);
        if (block.type) kind.itemInTable = block.itemId;
        if (block.type != 1 || block.itemId < 0) continue;
        if (block.itemId >= int(itemToCube_.size()))
            throw std::out_of_range("cube type " + std::to_string(type) + " stands for item " +
                                    std::to_string(block.itemId) + ", and there are " + std::to_string(itemToCube_.size()) +
                                    " at most");
        kind.item = block.itemId;
        // If several types stand for the same item, the highest one stays.
        itemToCube_[block.itemId] = uint16_t(type);
    }
}

// Tile 10 lies in column 2 of row 1, and the second coordinate falls as rows go up: corners 0 to 3
// are (0.25, 0.75), (0.25, 0.875), (0.375, 0.875) and (0.375, 0.75).
Vector2 tileCorner(int tile, int corner) {
    int column = tile % 8 + (corner >= 2), row = tile / 8 + (corner == 0 || corner == 3);
    return {float(column) / 8, 1 - float(row) / 8};
}

}
