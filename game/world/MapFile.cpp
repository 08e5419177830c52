/*
 * Reads and writes map files. readMap() tells the formats apart by their first bytes, hands
 * pictures and pixel maps to their own readers, and otherwise loads the cubes and then the records
 * behind them. Maps can keep items among the cubes, so rulesFor() builds a table by cube type,
 * with which applyRules() moves these items from the grid to map.items. An unknown cube type fails
 * the whole read, while a std::out_of_range in the records only sets map.damage.
 */
#include "game/world/MapFile.h"

#include "engine/base/compress.h"
#include "game/world/cellRules.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <tuple>

namespace tess {

namespace {

enum Version : uint16_t { firstVersion = 0x0a01, secondVersion, thirdVersion, newestVersion };
constexpr size_t mostBytes = 64 << 20;    // the largest possible world needs 42 million

// Gives each cube type its rule for one file version; skipped types keep the default rule. Up to
// the second version, types from 155 on stand for items by number alone: type 160 is item 5, and
// the kit's cube for it is used only if its table has that item.
CellRules rulesFor(int version, const CubeKinds& kinds) {
    CellRules rules(CubeKinds::mostCount);
    for (int type = 0; type < CubeKinds::mostCount; ++type) {
        CellRule& rule = rules[type];
        if (version == firstVersion && type > 255 && (type < 275 || type > 281)) continue;
        if (version <= secondVersion && type >= firstItemCube) {
            rule.item = type - firstItemCube;
            if (type < kinds.count() && kinds[type].itemInTable >= 0) rule.becomes = kinds.cubeOfItem(rule.item);
            continue;
        }
        rule = {.becomes = type, .item = kinds[type].item, .isKnown = type < kinds.count()};
    }
    return rules;
}

void readRecords(ByteReader& from, int version, MapFile& map) {
    auto readPayload = [&] { return from.readBytes(from.read<uint8_t>()); };
    auto readCount = [&] {
        auto count = from.read<int32_t>();
        // readMap() catches this type of exception, so a bad count marks the map as damaged
        // instead of rejecting it.
        if (count < 0 || size_t(count) > MapFile::mostThings)
            throw std::out_of_range("a list of " + std::to_string(count) + " records");
        return count;
    };
    for (int left = readCount(); left > 0; --left) {
        MapFile::Record record;
        // Older records name the item only by its number. Newer ones carry its cell, from which
        // the number follows.
        if (version <= secondVersion) {
            record.places = false;
            record.id = from.read<int32_t>();
        } else {
            record.item.type = from.read<uint16_t>();
            for (int axis : {0, 1, 2}) record.item.cell[axis] = from.read<uint8_t>();
            record.item.rotation = from.read<uint8_t>() % 6;
            record.id = itemIdAt(record.item.cell);
        }
        record.payload = readPayload();
        map.records.push_back(std::move(record));
    }
    for (int left = readCount(); left > 0; --left) {
        int type = from.read<uint16_t>();
        map.freeObjects.push_back({type, readPayload()});
    }
}

}

void applyRules(MapFile& map, const CellRules& rules) {
    // Marks the types that keep their number and yield no item, which the loop below skips.
    // Unknown types stay unmarked, so that change() can reject them.
    std::array<bool, CubeKinds::mostCount> stays{};
    for (int type = 0; type < int(rules.size()); ++type)
        stays[type] = rules[type].becomes == type && rules[type].item < 0 && rules[type].isKnown;

    auto change = [&](Chunk& chunk, int i, Cell cell) {
        int type = chunk.typeAt(i);
        const CellRule& rule = rules[type];
        if (!rule.isKnown)
            throw std::runtime_error("the map has a cube of type " + std::to_string(type) +
                                     ", which the block kit doesn't know");
        // The rotation has to be read before the data is cleared below. Data 8 gives rotation 2.
        if (rule.item >= 0) map.items.push_back({rule.item, chunk.dataAt(i) % 6, cell});
        if (map.items.size() > MapFile::mostThings)
            throw std::runtime_error("the map has more than " + std::to_string(MapFile::mostThings) + " items");
        chunk.setType(i, rule.becomes);
        if (!rule.becomes) chunk.setData(i, 0);
    };
    const CubeWorld& world = map.world;
    for (int x = 0; x < world.sizeX; x += 16) {
        for (int z = 0; z < world.sizeZ; z += 16) {
            for (int y = 0; y < world.sizeY; y += 16) {
                Chunk* chunk = world.grid.chunkAt(x, y, z);
                if (!chunk || chunk->type.empty()) continue;
                for (int i = 0; i < Chunk::cells; ++i) {
                    if (stays[chunk->typeAt(i)]) continue;
                    Cell cell = Cell(x, y, z) + Chunk::cellOf(i);
                    // Chunks can reach past a world whose size is no multiple of 16. Cells out
                    // there are ignored, even those of unknown types.
                    if (world.IsInWorld(cell)) change(*chunk, i, cell);
                }
            }
        }
    }
    std::sort(map.items.begin(), map.items.end(), [](const MapFile::Item& a, const MapFile::Item& b) {
        return std::tie(a.cell.x, a.cell.y, a.cell.z) < std::tie(b.cell.x, b.cell.y, b.cell.z);
    });
}

MapFile readMap(ByteView bytes, std::shared_ptr<const CubeKinds> kinds) {
    if (bytes.size() < 3) throw std::runtime_error("the map has only " + std::to_string(bytes.size()) + " bytes");
    // A PNG file begins with these two bytes.
    if (bytes[0] == 0x89 && bytes[1] == 0x50) return readImageMap(bytes, std::move(kinds));

    Bytes content = inflate(bytes, mostBytes);
    ByteReader header(content);
    int version = content.size() < 2 ? 0 : header.read<uint16_t>();
    if (version < firstVersion || version > newestVersion) return readPixelMap(content, std::move(kinds));

    if (content.size() < 6) throw std::runtime_error("the map ends before its first cube");
    int sizeX = header.read<uint8_t>(), sizeY = header.read<uint8_t>(), sizeZ = header.read<uint8_t>();
    if (!sizeX || !sizeY || !sizeZ) throw std::runtime_error("the map has no cells");
    MapFile map;
    if (version == newestVersion) map.skybox = header.read<uint8_t>();
    map.world = CubeWorld(sizeX, sizeY, sizeZ);

    // Cube data past the end reads as zeros, so a file that ends early can still fill the grid.
    // The records get a reader without this setting, which starts where this one stopped.
    ByteReader cubes(content, ByteReader::PastEnd::zeros);
    cubes.setPosition(header.position());
    map.world.grid.load(cubes);
    // Uses `kinds` before the next line moves it away.
    applyRules(map, rulesFor(version, *kinds));
    map.world.kinds = std::move(kinds);

    ByteReader records(content);
    records.setPosition(cubes.position());
    try {
        readRecords(records, version, map);
    } catch (const std::out_of_range& error) {
        map.damage = error.what();
    }
    return map;
}

// Writes header, grid, records and free objects in the order in which readMap() takes them.
// map.items is not looked at, so items without a payload must already be cubes in the grid. A
// record's id is not stored, as readRecords() derives it from the cell. The sizes have to fit in a
// byte.
Bytes writeMap(const MapFile& map) {
    ByteWriter content;
    content.write(newestVersion);
    for (int value : {map.world.sizeX, map.world.sizeY, map.world.sizeZ, map.skybox}) content.write(uint8_t(value));
    map.world.grid.save(content);
    auto writePayload = [&](const Bytes& payload) {
        // The length is stored in a single byte.
        if (payload.size() > 255) throw std::length_error("the record of a map item has 255 bytes at most");
        content.write(uint8_t(payload.size()));
        content.write(ByteView(payload));
    };
    content.write(int32_t(map.records.size()));
    for (const MapFile::Record& record : map.records) {
        content.write(uint16_t(record.item.type));
        for (int axis : {0, 1, 2}) content.write(uint8_t(record.item.cell[axis]));
        content.write(uint8_t(record.item.rotation));
        writePayload(record.payload);
    }
    content.write(int32_t(map.freeObjects.size()));
    for (const MapFile::FreeObject& object : map.freeObjects) {
        content.write(uint16_t(object.type));
        writePayload(object.payload);
    }
    return deflate(content.data());
}

}
