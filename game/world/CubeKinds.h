#pragma once

#include "engine/base/List.h"
#include "engine/base/Type.h"
#include "game/world/CubePhys.h"

#include <array>

namespace tess {

// Cube types with a special meaning. Water has a level. Cube firstItemCube + n stands for map item n, unless a kit or an old
// map defines it otherwise.
inline constexpr int waterCube = 128, firstItemCube = 155;

// A cube type in a block kit.
struct BlockType {
    int type = 0;      // 0: a cube. 1: stands for the map item `itemId`
    int itemId = 0;    // type 0: the tile of all sides, or −r for row r of the table of sides; type 1: the item, or −1
    int atlas = 0;     // index of the kit's material

    static void describe(Describe<BlockType>& block);
};

enum class CubeDrawTypes : uint8_t { solid, transparent, water, lava, none };

// The meshes of a column, each with its own material.
enum class CubeMesh : uint8_t { solid, moreSolid, transparent, lava, water, none };
inline constexpr int cubeMeshCount = int(CubeMesh::none);

// Everything that depends only on a cube's type. The way of drawing and the matter follow from the type's number, and the
// rest from the block kit.
class CubeKinds {
public:
    explicit CubeKinds(const List<BlockType>& blockTypes);    // throws when the list is too short

    struct Kind {
        CubeDrawTypes drawType = CubeDrawTypes::none;
        CubePhys phys = CubePhys::air;
        CubeMesh mesh = CubeMesh::none;
        std::array<uint8_t, 7> tiles{};    // by side; the last one for faces inside the cube
        int item = -1;                     // the item that the map's loader places for this cube
        int itemInTable = -1;              // the same for older maps, which only use the table of items
    };
    const Kind& operator[](int type) const { return kinds_[type]; }
    static constexpr int mostCount = 4096;
    int count() const { return count_; }    // number of types in the kit; higher types are nothing
    int cubeOfItem(int item) const { return item >= 0 && item < int(itemToCube_.size()) ? itemToCube_[item] : 0; }

private:
    std::vector<Kind> kinds_;
    int count_;
    std::array<uint16_t, 512> itemToCube_{};
};

// Atlases have 8 × 8 tiles, beginning at the top left. The corners of a tile are: lower left, upper left, upper right, lower
// right.
Vector2 tileCorner(int tile, int corner);

}
