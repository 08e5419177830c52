#pragma once

#include <memory>
#include <stdexcept>
#include <vector>

namespace tess {

// A space of cells, divided into blocks of 16 × 16 × 16. A block is created when it is first written to, so empty space
// needs no memory.
template<class Block>
class Blocks {
public:
    Blocks() = default;
    Blocks(int sizeX, int sizeY, int sizeZ)
        : sizeX(sizeX), sizeY(sizeY), sizeZ(sizeZ), blocks_(size_t(sizeX) * sizeY * sizeZ) {}

    // The block that contains the cell, or null when the block is empty. Cells outside of the space throw std::out_of_range.
    Block* find(int x, int y, int z) const { return blocks_[placeOf(x, y, z)].get(); }
    Block& need(int x, int y, int z) {
        auto& block = blocks_[placeOf(x, y, z)];
        if (!block) block = std::make_unique<Block>();
        return *block;
    }

    int sizeX = 0, sizeY = 0, sizeZ = 0;    // in blocks

private:
    size_t placeOf(int x, int y, int z) const {
        // Negative coordinates become large ones.
        unsigned bx = unsigned(x) >> 4, by = unsigned(y) >> 4, bz = unsigned(z) >> 4;
        if (bx >= unsigned(sizeX) || by >= unsigned(sizeY) || bz >= unsigned(sizeZ))
            throw std::out_of_range("a cell outside the world");
        return (size_t(by) * sizeZ + bz) * sizeX + bx;
    }

    std::vector<std::unique_ptr<Block>> blocks_;
};

}
