#pragma once

#include "engine/base/List.h"
#include "engine/base/Type.h"
#include "game/world/CubePhys.h"

#include <array>

namespace tess {

// Cube types with a meaning of their own: water has a level, and cube firstItemCube + n stands for map item n wherever a kit
// or an old map says nothing else.
inline constexpr int waterCube = 128, firstItemCube = 155;

// A cube type as the map's block kit describes it.
struct BlockType {
    int type = 0;      // 0: it is only drawn. 1: it stands for the map item `itemId`
    int itemId = 0;    // else the tile on all its sides, or −r for row r of the table of sides; items: −1 for none
    int atlas = 0;     // which of the kit's materials it is drawn with

    static void describe(Describe<BlockType>& block);
};

enum class CubeDrawTypes : uint8_t { solid, transparent, water, lava, none };

// The meshes that cubes are drawn in, each with a material of its own.
enum class CubeMesh : uint8_t { solid, moreSolid, transparent, lava, water, none };
inline constexpr int cubeMeshCount = int(CubeMesh::none);

// All that depends on the type of a cube alone. How types are drawn and what matter they are goes by their numbers; the rest
// comes from the block kit.
class CubeKinds {
public:
    explicit CubeKinds(const List<BlockType>& blockTypes);    // throws when it is too short

    struct Kind {
        CubeDrawTypes drawType = CubeDrawTypes::none;
        CubePhys phys = CubePhys::air;
        CubeMesh mesh = CubeMesh::none;
        std::array<uint8_t, 7> tiles{};    // by side; the last one for what lies further in
        int item = -1;                     // that it stands for and the map's loader places
        int itemInTable = -1;              // in older maps, which go by the table of items alone
    };
    const Kind& operator[](int type) const { return kinds_[type]; }
    static constexpr int mostCount = 4096;
    int count() const { return count_; }    // of the kit; the types beyond are nothing
    int cubeOfItem(int item) const { return item >= 0 && item < int(itemToCube_.size()) ? itemToCube_[item] : 0; }

private:
    std::vector<Kind> kinds_;
    int count_;
    std::array<uint16_t, 512> itemToCube_{};
};

// Atlases hold 8 × 8 tiles, the first one at the top left. The corners of a tile are its lower left, upper left, upper right
// and lower right one.
Vector2 tileCorner(int tile, int corner);

}
