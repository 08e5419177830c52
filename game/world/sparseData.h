#pragma once

#include "game/world/Blocks.h"

#include <array>
#include <cstdint>

namespace tess {

// Small values of cells. Blocks with zeros only need no memory. Each axis has a spare block at its end.

class QuadData {    // 0 to 15
public:
    QuadData() = default;
    QuadData(int x, int y, int z) { EnsureAllocated(x, y, z); }
    void EnsureAllocated(int x, int y, int z) { blocks_ = {x / 16 + 1, y / 16 + 1, z / 16 + 1}; }

    int get(int x, int y, int z) const {
        const Rows* rows = blocks_.find(x, y, z);
        return rows ? int((*rows)[rowOf(y, z)] >> shiftOf(x) & 15) : 0;
    }
    void set(int x, int y, int z, int value) {
        if (!value && !blocks_.find(x, y, z)) return;
        uint64_t& row = blocks_.need(x, y, z)[rowOf(y, z)];
        row = (row & ~(uint64_t(15) << shiftOf(x))) | uint64_t(value & 15) << shiftOf(x);
    }

protected:
    using Rows = std::array<uint64_t, 16 * 16>;    // each word has 16 cells along x
    static int rowOf(int y, int z) { return (y & 15) << 4 | (z & 15); }
    static int shiftOf(int x) { return (x & 15) * 4; }

    Blocks<Rows> blocks_;
};

struct BitArea {
    std::array<uint32_t, 128> data{};    // each word has two rows of 16 cells
};

class BitData {
public:
    BitData() = default;
    BitData(int x, int y, int z) { EnsureAllocated(x, y, z); }
    void EnsureAllocated(int x, int y, int z) { areas_ = {x / 16 + 1, y / 16 + 1, z / 16 + 1}; }

    bool get(int x, int y, int z) const {
        const BitArea* area = areas_.find(x, y, z);
        return area && area->data[wordOf(y, z)] >> bitOf(x, z) & 1;
    }
    void set(int x, int y, int z, bool value) {
        if (!value && !areas_.find(x, y, z)) return;
        uint32_t& word = areas_.need(x, y, z).data[wordOf(y, z)];
        word = (word & ~(1u << bitOf(x, z))) | uint32_t(value) << bitOf(x, z);
    }

private:
    static int wordOf(int y, int z) { return (y & 15) << 3 | (z & 15) >> 1; }
    static int bitOf(int x, int z) { return (z & 1) << 4 | (x & 15); }

    Blocks<BitArea> areas_;
};

// Light from 0 to 255, stored in steps of 16.
class LightData : private QuadData {
public:
    using QuadData::EnsureAllocated;
    using QuadData::QuadData;

    int get(int x, int y, int z) const { return QuadData::get(x, y, z) << 4; }
    void set(int x, int y, int z, int value) { QuadData::set(x, y, z, value >> 4); }

    // Sets the light of 16 dark cells that begin at x. Only cells whose bit is set are changed.
    void fill(int x, int y, int z, uint16_t cells, int value) {
        // One bit for each half byte.
        uint64_t spread = cells;
        spread = (spread | spread << 24) & 0x000000ff000000ff;
        spread = (spread | spread << 12) & 0x000f000f000f000f;
        spread = (spread | spread << 6) & 0x0303030303030303;
        spread = (spread | spread << 3) & 0x1111111111111111;
        blocks_.need(x, y, z)[rowOf(y, z)] |= spread * uint64_t(value >> 4);
    }
};

}
