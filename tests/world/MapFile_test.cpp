/*
 * Checks that readMap turns bytes of several kinds into a MapFile and that writeMap's output
 * survives the way back. Old versions are assembled byte by byte in OldMap, the present form comes
 * from writeMap, and the picture form is laid out by hand in pixels. Damage behind the cubes must
 * leave a usable map with a note in damage, while bytes that hold no proper map must throw.
 */
#include "engine/base/compress.h"
#include "engine/graphics/Picture.h"
#include "tests/world/WorldTest.h"

namespace tess {

namespace {

// A map of one chunk in any version, with a cube at (1, 2, 3).
struct OldMap {
    // The header is the version and three sizes of one byte each; just 0x0a04 has a skybox byte
    // behind them. Writing it for the other versions would shift the grid by a byte.
    explicit OldMap(uint16_t version, int cube, int data = 0) {
        content.write(version);
        for (int i = 0; i < 3; ++i) content.write(uint8_t(16));
        if (version == 0x0a04) content.write(uint8_t(5));
        CubeGrid grid(16, 16, 16);
        grid.set(1, 2, 3, cube, data);
        grid.save(content);
    }
    // Compresses the content afresh on each call, so a test can append bytes and read again.
    MapFile read() { return readMap(deflate(content.data()), testKit()); }

    ByteWriter content;
};

}

// In 0x0a01 and 0x0a02 the item is the cube type less 155: 278 gives 123, 300 gives 145 and 230
// gives 75. But 0x0a01 drops 300 without an item, and 0x0a03 keeps it as a cube. Type 160 stays a
// cube and gives item 5 as well, since testKit ties it to that item.
TEST(MapFile, cubesStandForItemsByTheRulesOfTheirVersion) {
    struct Case {
        uint16_t version;
        int cube, becomes, item;
    };
    const Case cases[] = {{0x0a01, 300, 0, -1}, {0x0a01, 278, 0, 123}, {0x0a02, 300, 0, 145},  {0x0a02, 160, 160, 5},
                          {0x0a02, 230, 0, 75}, {0x0a03, 160, 160, 5}, {0x0a03, 300, 300, -1}, {0x0a04, 3, 3, -1}};
    for (const Case& test : cases) {
        SCOPED_TRACE(test.cube);
        MapFile map = OldMap(test.version, test.cube, 8).read();
        EXPECT_EQ(map.skybox, test.version == 0x0a04 ? 5 : 0);
        EXPECT_EQ(map.world.grid.get(1, 2, 3), test.becomes);
        EXPECT_EQ(map.world.grid.getdata(1, 2, 3), test.becomes ? 8 : 0);
        // The bool counts as the expected size: 1 with an item, 0 without.
        ASSERT_EQ(map.items.size(), test.item >= 0);
        if (test.item < 0) continue;
        EXPECT_EQ(map.items[0].type, test.item);
        EXPECT_EQ(map.items[0].rotation, 2);
        // An id packs the cell as x + 256 * z + 65536 * y, here 131841.
        EXPECT_EQ(itemIdAt(map.items[0].cell), 1 + 256 * 3 + 65536 * 2);
    }
}

TEST(MapFile, recordsComeBack) {
    MapFile map = emptyMap(32, 16, 32);
    map.skybox = 3;
    map.world.grid.set(9, 1, 2, 155 + 7, 4);
    map.world.grid.set(3, 1, 2, 155 + 8, 1);
    // The id 0 is not kept for a record that places an item: it comes back as the id of the cell
    // (3, 4, 5), which is 3 + 256 * 5 + 65536 * 4 = 263427.
    map.records.push_back({0, true, {12, 3, {3, 4, 5}}, {1, 2, 3}});
    map.freeObjects.push_back({40, {9}});
    MapFile copy = readMap(writeMap(map), testKit());
    EXPECT_EQ(copy.damage, "");
    EXPECT_EQ(copy.skybox, 3);
    ASSERT_EQ(copy.items.size(), 2u);
    EXPECT_EQ(copy.items[0].type, 8);    // in the order of their cells
    ASSERT_EQ(copy.records.size(), 1u);
    EXPECT_EQ(copy.records[0].id, 263'427);
    EXPECT_EQ(copy.records[0].item.rotation, 3);
    EXPECT_EQ(copy.records[0].payload, (Bytes{1, 2, 3}));
    ASSERT_EQ(copy.freeObjects.size(), 1u);
    EXPECT_EQ(copy.freeObjects[0].payload, Bytes{9});
}

TEST(MapFile, cutRecordsLeaveTheCubesWhole) {
    OldMap map(0x0a02, 3);
    // Announces two records, but the bytes end after the one with id 77. That one is kept, and the
    // shortage is told in damage instead of thrown.
    map.content.write(int32_t(2));
    map.content.write(int32_t(77));
    map.content.write(uint8_t(1));
    map.content.write(uint8_t(42));
    MapFile read = map.read();
    EXPECT_EQ(read.world.grid.get(1, 2, 3), 3);
    ASSERT_EQ(read.records.size(), 1u);
    EXPECT_FALSE(read.records[0].places);
    EXPECT_EQ(read.records[0].id, 77);
    EXPECT_NE(read.damage, "");
    map.content.write(int32_t(-5));
    EXPECT_NE(map.read().damage, "");
}

TEST(MapFile, refusesWhatIsNone) {
    auto kit = testKit();
    // 80 MiB of zeros shrink to a small input, so the refusal has to come from the unpacked size.
    Bytes bomb = deflate(Bytes(80 << 20));
    // Type 700 lies beyond the 512 types of testKit. The other map has version 0x0a04 and a size
    // of 0 along x.
    Bytes unknownCube = deflate(OldMap(0x0a04, 700).content.data()), noCells = deflate(Bytes{4, 10, 0, 16, 16, 0, 0});
    Bytes cut = writeMap(emptyMap(64, 64, 64));
    cut.resize(cut.size() / 2);
    MapFile crowded = emptyMap(64, 64, 64);
    // Runs through all 262144 cells, x fastest, then z, then y, and puts an item in each; so many
    // items are refused though the bytes are well formed.
    for (int i = 0; i < 64 * 64 * 64; ++i) crowded.world.grid.set(i & 63, i >> 12, i >> 6 & 63, 155);
    Bytes smallPicture = encodePng(Picture(64, 64));
    for (const Bytes& bytes : {Bytes{}, Bytes{1, 2}, Bytes{1, 2, 3, 4}, Bytes{0x89, 0x50, 1, 2}, deflate(Bytes{4, 10}),
                               deflate(Bytes(999)), bomb, unknownCube, noCells, cut, writeMap(crowded), smallPicture})
        EXPECT_THROW(readMap(bytes, kit), std::runtime_error) << bytes.size();
}

TEST(MapFile, readsMapsKeptInPictures) {
    // One byte per cell for 128 * 128 * 96 cells makes 1572864, exactly pixels * 3 / 2, so the
    // tables begin right behind the cube types.
    constexpr size_t pixels = 1024 * 1024, tables = pixels * 3 / 2;
    Picture picture(1024, 1024, {0, 0, 0, 0});
    Bytes& bytes = picture.pixels;
    auto put = [&](int x, int y, int z, int type, int data) {
        // Cells run along x, then z, then y. The data of a cell lies pixels * 2 bytes behind its
        // type, beyond the tables.
        size_t cell = x + 128 * (z + 128 * size_t(y));
        bytes[cell] = uint8_t(type);
        bytes[pixels * 2 + cell] = uint8_t(data);
    };
    put(1, 2, 3, 200, 8);
    put(4, 2, 3, 128, 5);
    // Data on an ordinary cube is dropped in reading, unlike that of water or of an item.
    put(5, 2, 3, 7, 5);
    put(6, 2, 3, 250, 1);              // an item without a cube
    bytes[tables + 30 * 2 + 6] = 9;    // slot 2 has no corners
    bytes[tables + 30 * 3] = 1;
    // Each table has 1024 slots, of 30, 15 and 10 bytes: triggers start at 30 * 1024 = 30720 and
    // wires at 30720 + 15 * 1024 = 46080. This is the last trigger slot.
    bytes[tables + 30'720 + 15 * 1023 + 2] = 6;
    bytes[tables + 46'080 + 10 * 4] = 1;    // no target
    bytes[tables + 46'080 + 10 * 5 + 3] = 2;

    MapFile map = readMap(encodePng(picture), testKit());
    EXPECT_EQ(Cell(map.world.sizeX, map.world.sizeY, map.world.sizeZ), Cell(128, 96, 128));
    EXPECT_TRUE(map.isAlmostEmpty);
    EXPECT_EQ(map.world.grid.get(1, 2, 3), 200);
    EXPECT_EQ(map.world.grid.getdata(1, 2, 3), 8);
    EXPECT_EQ(map.world.grid.waterLevel(4, 2, 3), 5);
    EXPECT_EQ(map.world.grid.get(5, 2, 3), 7);
    EXPECT_EQ(map.world.grid.getdata(5, 2, 3), 0);
    EXPECT_EQ(map.world.grid.get(6, 2, 3), 0);
    ASSERT_EQ(map.items.size(), 2u);
    EXPECT_EQ(map.items[0].type, 45);
    EXPECT_EQ(map.items[0].rotation, 2);
    // A slot is known by its index in the table, and fewer bytes are kept than it takes up: 14 of
    // 30, 8 of 15 and 7 of 10.
    for (auto [slots, number, size] : {std::tuple{&map.actionAreas, 3, 14}, {&map.triggers, 1023, 8}, {&map.wires, 5, 7}}) {
        ASSERT_EQ(slots->size(), 1u);
        EXPECT_EQ(slots->front().number, number);
        EXPECT_EQ(slots->front().bytes.size(), size_t(size));
    }
    EXPECT_EQ(readMap(deflate(bytes), testKit()).items.size(), 2u);    // the bare pixels
}

}
