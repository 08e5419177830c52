#pragma once

#include "game/world/Side.h"

#include <cstdint>
#include <vector>

namespace tess {

// A set of cells of the world. A word holds 64 neighbours along x, so that operations on large regions are fast. An empty
// border surrounds the cells.
class CellSet {
public:
    CellSet(int sizeX, int sizeY, int sizeZ)
        : words((sizeX + 63) / 64),
          sizeY(sizeY),
          sizeZ(sizeZ),
          stepZ_(words + 1),
          stepY_(stepZ_ * (sizeZ + 2)),
          bits_(size_t(stepY_) * (sizeY + 2) + 1) {}

    int words;    // words in a row
    int sizeY, sizeZ;

    uint64_t* row(int y, int z) { return &bits_[placeOf(y, z)]; }
    const uint64_t* row(int y, int z) const { return &bits_[placeOf(y, z)]; }

    bool has(Cell cell) const { return row(cell.y, cell.z)[cell.x >> 6] >> (cell.x & 63) & 1; }
    void add(Cell cell) { row(cell.y, cell.z)[cell.x >> 6] |= uint64_t(1) << (cell.x & 63); }
    // 16 cells that begin at x, which must be a multiple of 16.
    uint16_t part(int x, int y, int z) const { return uint16_t(row(y, z)[x >> 6] >> (x & 63)); }
    void addPart(int x, int y, int z, uint16_t cells) { row(y, z)[x >> 6] |= uint64_t(cells) << (x & 63); }

    // For each cell of the word: whether the neighbour on that side is in the set.
    uint64_t beside(int side, const uint64_t* word) const {
        switch (side) {
        case Side::top: return word[stepY_];
        case Side::bottom: return word[-stepY_];
        case Side::front: return word[stepZ_];
        case Side::back: return word[-stepZ_];
        case Side::right: return word[0] >> 1 | word[1] << 63;
        default: return word[0] << 1 | word[-1] >> 63;
        }
    }

private:
    // The word between two rows is the border in x direction of both.
    size_t placeOf(int y, int z) const { return size_t(y + 1) * stepY_ + size_t(z + 1) * stepZ_ + 1; }

    int stepZ_, stepY_;
    std::vector<uint64_t> bits_;
};

}
