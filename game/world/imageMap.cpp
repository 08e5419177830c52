#include "engine/graphics/Picture.h"
#include "game/world/cellRules.h"

#include <algorithm>
#include <stdexcept>

namespace tess {

namespace {

// The oldest maps are stored in the pixels of a square picture: a plane with a byte for each cell's type, tables of larger
// objects, and a plane of data bytes.
constexpr int fewCubes = 50;

struct ImageSize {
    size_t side;    // side length of the picture
    Cell world;
};
constexpr ImageSize sizes[] = {{1024, {128, 96, 128}}, {2048, {224, 125, 224}}};

struct Table {
    size_t offset, slots, slotSize;
    size_t used;                 // used bytes of a slot
    size_t first, firstCount;    // a slot is free when these bytes are all zero
};
constexpr Table actionAreas{0, 1024, 30, 14, 0, 6}, triggers{30'720, 1024, 15, 8, 0, 3}, wires{46'080, 2048, 10, 7, 3, 1};

std::vector<MapFile::Slot> readTable(ByteView tables, const Table& table) {
    std::vector<MapFile::Slot> slots;
    for (size_t i = 0; i < table.slots; ++i) {
        auto slot = tables.subspan(table.offset + i * table.slotSize, table.slotSize);
        auto first = slot.subspan(table.first, table.firstCount);
        if (std::all_of(first.begin(), first.end(), [](uint8_t byte) { return byte == 0; })) continue;
        slots.push_back({int(i), Bytes(slot.begin(), slot.begin() + std::ptrdiff_t(table.used))});
    }
    return slots;
}

CellRules imageRules(const CubeKinds& kinds) {
    CellRules rules(256);
    for (int type = 0; type < 256; ++type) {
        if (type < firstItemCube)
            rules[type] = {.becomes = type};
        else
            rules[type] = {.becomes = kinds.cubeOfItem(type - firstItemCube) % 256, .item = type - firstItemCube};
    }
    return rules;
}

const ImageSize* findSize(size_t pixels) {
    auto found = std::find_if(std::begin(sizes), std::end(sizes),
                              [&](const ImageSize& size) { return size.side * size.side == pixels; });
    return found == std::end(sizes) ? nullptr : found;
}

}

MapFile readPixelMap(ByteView pixels, std::shared_ptr<const CubeKinds> kinds) {
    size_t count = pixels.size() / 4;
    const ImageSize* size = findSize(count);
    if (!size) throw std::runtime_error("Bad map size");

    MapFile map;
    CubeWorld& world = map.world = CubeWorld(size->world.x, size->world.y, size->world.z);
    const uint8_t *type = pixels.data(), *data = pixels.data() + count * 2;
    int cubes = 0;
    for (int y = 0; y < world.sizeY; ++y) {
        for (int z = 0; z < world.sizeZ; ++z) {
            for (int x = 0; x < world.sizeX; ++x, ++type, ++data) {
                if (!*type) continue;
                world.grid.set(x, y, z, *type, *type >= firstItemCube || *type == waterCube ? *data : 0);
                cubes += *type < firstItemCube;
            }
        }
    }
    applyRules(map, imageRules(*kinds));
    world.kinds = std::move(kinds);
    map.isAlmostEmpty = cubes < fewCubes;

    ByteView tables = pixels.subspan(count + count / 2);
    map.actionAreas = readTable(tables, actionAreas);
    map.triggers = readTable(tables, triggers);
    map.wires = readTable(tables, wires);
    return map;
}

MapFile readImageMap(ByteView bytes, std::shared_ptr<const CubeKinds> kinds) {
    Picture header = pictureHeader(bytes);
    if (header.width != header.height || !findSize(size_t(header.width) * header.height))
        throw std::runtime_error("Bad map size");
    return readPixelMap(decodePicture(bytes).pixels, std::move(kinds));
}

}
