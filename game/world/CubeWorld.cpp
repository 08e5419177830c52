/*
 * Sorts the cells of a world into three bit sets in a single pass, 16 cells along x at a time. The
 * constructor looks up each cell's type in the cube kinds, so world.kinds must be set before. A
 * cell without chunk data counts as open, with nothing to draw.
 */
#include "game/world/CubeWorld.h"

#include "game/world/shapes/CubeShape.h"

#include <algorithm>
#include <array>

namespace tess {

CubeSets::CubeSets(const CubeWorld& world) : whole(world.sizeX, world.sizeY, world.sizeZ), open(whole), detailed(whole) {
    enum : uint8_t { isSolid = 1, isDrawn = 2 };
    std::array<uint8_t, CubeKinds::mostCount> looks;
    for (int type = 0; type < CubeKinds::mostCount; ++type) {
        CubeDrawTypes drawType = (*world.kinds)[type].drawType;
        looks[type] = uint8_t((drawType == CubeDrawTypes::solid) * isSolid | (drawType != CubeDrawTypes::none) * isDrawn);
    }
    for (int x = 0; x < world.sizeX; x += 16) {
        // Clears the bits of cells past the world's end: with sizeX 40 and x 32 the shift is 8,
        // and 0x00ff keeps cells 32 to 39.
        uint16_t inside = uint16_t(0xffff >> std::max(0, x + 16 - world.sizeX));
        for (int y = 0; y < world.sizeY; ++y) {
            for (int z = 0; z < world.sizeZ; ++z) {
                const Chunk* chunk = world.grid.chunkAt(x, y, z);
                unsigned solid = 0, drawn = 0;
                if (chunk && !chunk->type.empty()) {
                    int first = Chunk::indexOf(0, y, z);
                    for (int i = 0; i < 16; ++i) {
                        unsigned look = looks[chunk->typeAt(first + i)];
                        // Data 0 wraps round to a huge unsigned number and so counts as unshaped,
                        // like data from CubeShape::count on.
                        bool isShaped = unsigned(chunk->dataAt(first + i) - 1) < CubeShape::count - 1;
                        solid |= (look & isSolid & !isShaped) << i;
                        drawn |= look >> 1 << i;
                    }
                }
                whole.addPart(x, y, z, solid & inside);
                open.addPart(x, y, z, ~solid & inside);
                detailed.addPart(x, y, z, drawn & ~solid & inside);
            }
        }
    }
}

}
