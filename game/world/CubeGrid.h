#pragma once

#include "engine/base/ByteReader.h"
#include "game/world/Blocks.h"
#include "game/world/Cell.h"

namespace tess {

// The types and data of 16 × 16 × 16 cells. Empty arrays stand for zeros only.
struct Chunk {
    static constexpr int cells = 16 * 16 * 16;

    Bytes type;     // the low eight bits of the cube types
    Bytes xtype;    // the high four bits; two cells in a byte, odd x in the high half
    Bytes data;
    int y = 0;    // the chunk's row when it was read or created; its position doesn't depend on it

    // x runs fastest, then z, then y
    static int indexOf(int x, int y, int z) { return (y & 15) << 8 | (z & 15) << 4 | (x & 15); }
    static Cell cellOf(int i) { return {i & 15, i >> 8, i >> 4 & 15}; }
    int typeAt(int i) const {
        if (type.empty()) return 0;
        return xtype.empty() ? type[i] : type[i] | (xtype[i >> 1] >> (i & 1) * 4 & 15) << 8;
    }
    int dataAt(int i) const { return data.empty() ? 0 : data[i]; }
    void setType(int i, int value);
    void setData(int i, int value);
};

// Each cell has a cube type from 0 (nothing) to 4095, and a data byte with the cube's shape or the water's level. Cells
// outside of the grid throw std::out_of_range.
class CubeGrid {
public:
    CubeGrid() = default;
    CubeGrid(int x, int y, int z) : chunks_((x + 15) / 16, (y + 15) / 16, (z + 15) / 16) {}

    int get(int x, int y, int z) const {
        const Chunk* chunk = chunks_.find(x, y, z);
        return chunk ? chunk->typeAt(Chunk::indexOf(x, y, z)) : 0;
    }
    int getdata(int x, int y, int z) const {
        const Chunk* chunk = chunks_.find(x, y, z);
        return chunk ? chunk->dataAt(Chunk::indexOf(x, y, z)) : 0;
    }
    void set(int x, int y, int z, int type);
    void set(int x, int y, int z, int type, int data);
    void setdata(int x, int y, int z, int data);

    // Only air and water cells have a level.
    int waterLevel(int x, int y, int z) const;
    void setWaterLevel(int x, int y, int z, int level);

    // The cubes in the format of map files. Missing data at the end of a file reads as zeros.
    void save(ByteWriter& to) const;
    void load(ByteReader& from);

    Chunk* chunkAt(int x, int y, int z) const { return chunks_.find(x, y, z); }

private:
    template<class Visit>
    void visitChunks(Visit visit) const;

    Blocks<Chunk> chunks_;
};

}
