/*
 * Checks the byte-level helpers: reading and writing of binary data, digests, Base64 and
 * compression. Besides the round trips it feeds in short, damaged and malformed input, which has
 * to end in an exception.
 */
#include "engine/base/ByteReader.h"
#include "engine/base/compress.h"
#include "engine/base/digest.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Bytes, NumbersAndTextsReadBack) {
    ByteWriter writer;
    writer.write<int32_t>(0x01020304);
    writer.write(1.5f);
    writer.writeText("да");
    writer.writeText(std::string(300, 'x'));
    // The lowest byte comes first.
    EXPECT_EQ(writer.data()[0], 4);
    // After two numbers of four bytes comes the text's length, counted in bytes: the two Cyrillic
    // letters take four.
    EXPECT_EQ(writer.data()[8], 4);
    // Lengths are stored seven bits at a time, lowest first, with 128 added while more follow: 300
    // is 2 * 128 + 44, so this byte is 172 and the next is 2.
    EXPECT_EQ(writer.data()[13], 300 % 128 + 128);

    ByteReader reader(writer.data());
    EXPECT_EQ(reader.read<int32_t>(), 0x01020304);
    EXPECT_EQ(reader.read<float>(), 1.5f);
    EXPECT_EQ(reader.readText(), "да");
    EXPECT_EQ(reader.readText(), std::string(300, 'x'));
    EXPECT_EQ(reader.left(), 0u);
    EXPECT_THROW(reader.read<uint8_t>(), std::out_of_range);
}

TEST(Bytes, ReadsPastTheEnd) {
    const Bytes data{1, 2, 200};
    ByteReader strict(data), lenient(data, ByteReader::PastEnd::zeros);
    EXPECT_THROW(strict.read<int32_t>(), std::out_of_range);
    // A huge length must be refused by comparing it with what is left, before anything is
    // allocated.
    EXPECT_THROW(strict.readBytes(size_t(1) << 60), std::out_of_range);
    // The failed reads above haven't moved the position.
    EXPECT_EQ(strict.read<int16_t>(), 0x0201);
    // The byte left is 200, whose high bit promises another length byte that isn't there.
    EXPECT_THROW(strict.readText(), std::out_of_range);
    EXPECT_EQ(lenient.readBytes(5), (Bytes{1, 2, 200, 0, 0}));
    EXPECT_EQ(lenient.read<int32_t>(), 0);
    // In these bytes the length never ends.
    EXPECT_THROW(ByteReader(Bytes(9, 255)).readText(), std::out_of_range);
}

TEST(Bytes, Digests) {
    EXPECT_EQ(md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(md5("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
    EXPECT_EQ(sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_TRUE(sameSecret("abc", "abc"));
    EXPECT_FALSE(sameSecret("abc", "abd") || sameSecret("abc", "ab"));
    EXPECT_NE(randomBytes(16), randomBytes(16));
}

TEST(Bytes, Base64) {
    // The lengths cover two, one and no padding signs.
    for (auto [plain, code] : {std::pair("", ""), {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xff\xfe", "//4="}}) {
        EXPECT_EQ(toBase64(plain), code);
        EXPECT_EQ(ByteView(fromBase64(code)).text(), plain);
    }
    for (const char* bad : {"Zg=", "Zg", "Z g=", "====", "=Zg=", "Zm9v\n", "Zg*="})
        EXPECT_THROW(fromBase64(bad), std::invalid_argument) << bad;
}

TEST(Bytes, Compression) {
    const std::string text(100000, 'a');
    // inflate is given both formats without being told which one it gets.
    for (const Bytes& packed : {gzip(text), deflate(text)}) {
        EXPECT_LT(packed.size(), 1000u);
        EXPECT_EQ(ByteView(inflate(packed)).text(), text);
        // The second argument is the largest size allowed; exactly that much still passes.
        EXPECT_EQ(inflate(packed, text.size()).size(), text.size());
        EXPECT_THROW(inflate(packed, text.size() - 1), std::runtime_error);
        EXPECT_THROW(inflate(std::span(packed).first(packed.size() - 5)), std::runtime_error);
        Bytes damaged = packed;
        damaged[packed.size() / 2] ^= 64;
        EXPECT_THROW(inflate(damaged), std::runtime_error);
    }
    EXPECT_EQ(inflate(deflate("")).size(), 0u);
    // An empty text can be packed, but no bytes at all aren't a packed text.
    EXPECT_THROW(inflate(""), std::runtime_error);
}
