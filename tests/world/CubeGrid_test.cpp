/*
 * Checks how cubes and small values per cell are stored, by writing cells and reading them and
 * their neighbours back. Cells lie in chunks of 16 a side, and storing nothing creates no chunk.
 * save() turns the chunks into a flat run of bytes that load() takes in again, even when it is cut
 * short. The last test covers the byte records of TessStream.
 */
#include "game/world/CubeGrid.h"
#include "game/world/TessStream.h"
#include "game/world/sparseData.h"

#include <gtest/gtest.h>

namespace tess {

TEST(CubeGrid, neighboursShareTheByteOfTheHighBits) {
    CubeGrid grid(100, 20, 16);
    // 300 is 0x12C, more than one byte holds. Its high bits go into a byte shared by x = 2 and x =
    // 3, so writing one cell must not disturb the other.
    grid.set(3, 1, 2, 300);
    grid.set(2, 1, 2, 5);
    EXPECT_EQ(grid.get(3, 1, 2), 300);
    EXPECT_EQ(grid.get(2, 1, 2), 5);
    EXPECT_TRUE(grid.chunkAt(3, 1, 2)->data.empty());
    // The high bits have to be cleared too, or 256 + 5 = 261 would come back.
    grid.set(3, 1, 2, 5);
    EXPECT_EQ(grid.get(3, 1, 2), 5);

    grid.set(111, 0, 0, 0, 0);
    EXPECT_EQ(grid.chunkAt(111, 0, 0), nullptr);    // nothing takes no room
    grid.set(111, 0, 0, 7);                         // behind the world, within its last chunk
    EXPECT_EQ(grid.get(111, 0, 0), 7);
    // Sizes are rounded up to whole chunks: 100, 20, 16 become 112, 32, 16. So x = 111 is valid
    // and 112 is not.
    for (auto [x, y, z] : {std::array{-1, 0, 0}, std::array{112, 0, 0}, std::array{0, 32, 0}, std::array{0, 0, -17}})
        EXPECT_THROW(grid.get(x, y, z), std::out_of_range);
}

TEST(CubeGrid, onlyAirAndWaterHaveALevel) {
    CubeGrid grid(16, 16, 16);
    grid.set(0, 0, 0, 1, 7);
    EXPECT_EQ(grid.waterLevel(0, 0, 0), 0);
    // Type 1 is neither air nor water, so this changes nothing and the data stays 7.
    grid.setWaterLevel(0, 0, 0, 3);
    EXPECT_EQ(grid.getdata(0, 0, 0), 7);
    grid.setWaterLevel(1, 0, 0, 3);
    EXPECT_EQ(grid.waterLevel(1, 0, 0), 3);
    EXPECT_EQ(grid.get(1, 0, 0), 0);
}

TEST(CubeGrid, sectionOfAMapGoesByZThenXThenY) {
    CubeGrid grid(32, 32, 32);
    grid.set(17, 2, 3, 9);
    grid.set(1, 18, 3, 600, 4);
    ByteWriter writer;
    grid.save(writer);
    const Bytes& bytes = writer.data();
    // Six of the eight chunks are empty and take one byte each. The other two have two bytes ahead
    // of their arrays: types, high bits at half a byte per cell, and data for the one, types alone
    // for the other.
    ASSERT_EQ(bytes.size(), 6 + 2 + 4096 + 2 + 4096 + 2048 + 4096u);
    EXPECT_EQ(bytes[0], 0);    // chunk 0 0 0
    EXPECT_EQ(bytes[1], 7);    // 0 1 0, in its second row: all three arrays
    EXPECT_EQ(bytes[2], 1);
    EXPECT_EQ(bytes[3 + 4096 * 2 + 2048], 1);    // 1 0 0: types alone

    CubeGrid copy(32, 32, 32);
    ByteReader reader(bytes);
    copy.load(reader);
    EXPECT_EQ(reader.left(), 0u);
    EXPECT_EQ(copy.get(17, 2, 3), 9);
    EXPECT_EQ(copy.get(1, 18, 3), 600);
    EXPECT_EQ(copy.getdata(1, 18, 3), 4);

    CubeGrid cut(32, 32, 32);
    // Ends right before the type of cell (1, 18, 3), which is number 2 * 256 + 3 * 16 + 1 = 561 in
    // an array that begins at byte 3. All that follows is read as zeros.
    ByteReader half(ByteView(bytes.data(), 3 + 2 * 256 + 3 * 16 + 1), ByteReader::PastEnd::zeros);
    cut.load(half);
    EXPECT_EQ(cut.get(1, 18, 3), 0);
    EXPECT_EQ(cut.get(17, 2, 3), 0);
}

TEST(sparseData, keepsSmallValuesOfCells) {
    QuadData quads(32, 32, 32);
    BitData bits(32, 32, 32);
    quads.set(4, 1, 2, 9);
    quads.set(5, 1, 2, 6);
    bits.set(4, 1, 2, true);
    bits.set(4, 1, 3, true);
    bits.set(4, 1, 2, false);
    EXPECT_EQ(quads.get(4, 1, 2), 9);
    EXPECT_EQ(quads.get(5, 1, 2), 6);
    EXPECT_FALSE(bits.get(4, 1, 2));
    EXPECT_TRUE(bits.get(4, 1, 3));
    EXPECT_FALSE(bits.get(47, 47, 47));    // the spare block
    EXPECT_THROW(bits.get(48, 0, 0), std::out_of_range);

    LightData light(32, 32, 32);
    // Only the upper four bits of a light are kept: 0x37 comes back as 0x30.
    for (auto [written, read] : {std::pair{15, 0}, {16, 16}, {0x37, 0x30}, {255, 240}, {0, 0}}) {
        light.set(7, 0, 0, written);
        EXPECT_EQ(light.get(7, 0, 0), read);
    }
    // Bits 0 and 15 of the mask are set, so of the row from x = 16 the cells 16 and 31 are filled
    // and 17 is not.
    light.fill(16, 3, 3, 0x8001, 240);
    EXPECT_EQ(light.get(16, 3, 3), 240);
    EXPECT_EQ(light.get(17, 3, 3), 0);
    EXPECT_EQ(light.get(31, 3, 3), 240);
}

TEST(TessStream, neverGrows) {
    TessStream stream;
    stream.WriteByte(7);
    stream.WriteShort(0x1234);
    EXPECT_EQ(stream.ToArray(), (Bytes{7, 0x34, 0x12}));
    // Made from three bytes, it has room for those three; once they are read, reading and writing
    // both throw.
    TessStream record(stream.ToArray());
    EXPECT_EQ(record.ReadByte(), 7);
    EXPECT_EQ(record.ReadShort(), 0x1234);
    EXPECT_THROW(record.ReadByte(), std::out_of_range);
    EXPECT_THROW(record.WriteByte(1), std::out_of_range);
}

}
