/*
 * Stores the types and data of cells in chunks that are created by the first value other than zero
 * or by a file. The setters find or create the chunk and hand the value to Chunk, whose arrays
 * grow in the same way. save and load both go through visitChunks, whose order is part of the file
 * format: y runs fastest, then x, then z.
 */
#include "game/world/CubeGrid.h"

#include "engine/base/Log.h"
#include "game/world/CubeKinds.h"

namespace tess {

namespace {

enum : uint8_t { hasType = 1, hasData = 2, hasXtype = 4 };

}

void Chunk::setType(int i, int value) {
    if (value && type.empty()) type.resize(cells);
    if (value > 255 && xtype.empty()) xtype.resize(cells / 2);
    if (!type.empty()) type[i] = uint8_t(value);
    // Once xtype exists, even a small value has to be written to it, to clear the high bits of the
    // former type.
    if (xtype.empty()) return;
    int shift = (i & 1) * 4;
    uint8_t& both = xtype[i >> 1];
    // Type 291 (0x123) at i = 5 puts 0x23 into type[5] and 1 into the high half of xtype[2]; the
    // mask 0x0f keeps the neighbour in the low half.
    both = uint8_t((both & 0xf0 >> shift) | (value >> 8 & 15) << shift);
}

void Chunk::setData(int i, int value) {
    if (value && data.empty()) data.resize(cells);
    if (!data.empty()) data[i] = uint8_t(value);
}

void CubeGrid::set(int x, int y, int z, int type) {
    if (!type && !chunks_.find(x, y, z)) return;
    Chunk& chunk = chunks_.need(x, y, z);
    chunk.y = y >> 4;
    chunk.setType(Chunk::indexOf(x, y, z), type);
}

void CubeGrid::setdata(int x, int y, int z, int data) {
    if (!data && !chunks_.find(x, y, z)) return;
    Chunk& chunk = chunks_.need(x, y, z);
    chunk.y = y >> 4;
    chunk.setData(Chunk::indexOf(x, y, z), data);
}

void CubeGrid::set(int x, int y, int z, int type, int data) {
    set(x, y, z, type);
    setdata(x, y, z, data);
}

int CubeGrid::waterLevel(int x, int y, int z) const {
    int type = get(x, y, z);
    return type == 0 || type == waterCube ? getdata(x, y, z) : 0;
}

void CubeGrid::setWaterLevel(int x, int y, int z, int level) {
    int type = get(x, y, z);
    // In other cubes the data byte is the shape, which a level must not overwrite.
    if (type == 0 || type == waterCube) setdata(x, y, z, level);
}

template<class Visit>
void CubeGrid::visitChunks(Visit visit) const {
    for (int z = 0; z < chunks_.sizeZ; ++z) {
        for (int x = 0; x < chunks_.sizeX; ++x) {
            for (int y = 0; y < chunks_.sizeY; ++y) visit(x * 16, y * 16, z * 16);
        }
    }
}

void CubeGrid::save(ByteWriter& to) const {
    int empty = 0, withoutData = 0;
    visitChunks([&](int x, int y, int z) {
        const Chunk* chunk = chunks_.find(x, y, z);
        int flags = 0;
        if (chunk)
            flags = !chunk->type.empty() * hasType | !chunk->data.empty() * hasData | !chunk->xtype.empty() * hasXtype;
        to.write(uint8_t(flags));
        if (!flags) {
            ++empty;
            return;
        }
        withoutData += !(flags & hasData);
        to.write(uint8_t(chunk->y));
        // The arrays follow as type, xtype, data, unlike the order of their flag bits; load reads
        // them in the same way.
        to.write(ByteView(chunk->type));
        to.write(ByteView(chunk->xtype));
        to.write(ByteView(chunk->data));
    });
    logInfo("empty " + std::to_string(empty));
    logInfo("empty data" + std::to_string(withoutData));
}

void CubeGrid::load(ByteReader& from) {
    visitChunks([&](int x, int y, int z) {
        auto flags = from.read<uint8_t>();
        // A chunk that exists already keeps its contents here, so only a fresh grid is sure to end
        // up equal to the file.
        if (!flags) return;
        Chunk& chunk = chunks_.need(x, y, z);
        chunk = {};
        chunk.y = from.read<uint8_t>();
        if (flags & hasType) chunk.type = from.readBytes(Chunk::cells);
        if (flags & hasXtype) chunk.xtype = from.readBytes(Chunk::cells / 2);
        if (flags & hasData) chunk.data = from.readBytes(Chunk::cells);
    });
}

}
