#pragma once

#include "game/world/CubeWorld.h"

#include <string>

namespace tess {

// The content of a map file, before objects are made of it.
struct MapFile {
    static constexpr size_t mostThings = 100'000;    // items, records and free objects each; every one becomes an object

    CubeWorld world;    // not lit yet
    int skybox = 0;

    struct Item {
        int type = 0;        // number of its template
        int rotation = 0;    // 0 looks to +z, 1 to +x, 2 to −x, 3 to −z, 4 up, 5 down
        Cell cell{0};
    };
    std::vector<Item> items;    // that cubes stand for

    struct Record {
        int id = 0;            // of the item that takes the payload
        bool places = true;    // first comes the item itself; older maps have it among their cubes
        Item item;
        Bytes payload;
    };
    std::vector<Record> records;

    struct FreeObject {
        int type = 0;
        Bytes payload;
    };
    std::vector<FreeObject> freeObjects;

    std::string damage;    // why the records end too early; the cubes are whole

    // Of maps kept as pictures, each slot with its number and the bytes in use.
    struct Slot {
        int number = 0;
        Bytes bytes;
    };
    std::vector<Slot> actionAreas, triggers, wires;
    bool isAlmostEmpty = false;
};

// Any of the forms that maps were ever kept in. Throws std::runtime_error when it is none or can't be used.
MapFile readMap(ByteView bytes, std::shared_ptr<const CubeKinds> kinds);

// The newest form. Cubes that stand for items are written as cubes, items with a payload as records.
Bytes writeMap(const MapFile& map);

}
