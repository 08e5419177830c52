#pragma once

#include "game/world/CubeWorld.h"

#include <string>

namespace tess {

// The content of a map file, without any objects.
struct MapFile {
    static constexpr size_t mostThings = 100'000;    // limit for items, for records and for free objects

    CubeWorld world;    // without light
    int skybox = 0;

    struct Item {
        int type = 0;        // number of its template
        int rotation = 0;    // direction of its front: 0 +z, 1 +x, 2 −x, 3 −z, 4 up, 5 down
        Cell cell{0};
    };
    std::vector<Item> items;    // items that stand in place of cubes

    struct Record {
        int id = 0;            // number of the item that reads the payload
        bool places = true;    // true: creates the item, too; in older maps the item is among the cubes
        Item item;
        Bytes payload;
    };
    std::vector<Record> records;

    struct FreeObject {
        int type = 0;
        Bytes payload;
    };
    std::vector<FreeObject> freeObjects;

    std::string damage;    // the reason when the records end too early; the cubes are complete then

    // For maps that are stored as pictures: a slot's number and its used bytes.
    struct Slot {
        int number = 0;
        Bytes bytes;
    };
    std::vector<Slot> actionAreas, triggers, wires;
    bool isAlmostEmpty = false;
};

// Reads a map file of any version. Throws std::runtime_error for damaged and other files.
MapFile readMap(ByteView bytes, std::shared_ptr<const CubeKinds> kinds);

// Writes the newest version. Items without a payload are stored as cubes, and items with a payload as records.
Bytes writeMap(const MapFile& map);

}
