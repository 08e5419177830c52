#include "game/core/serverCodes.h"

#include <gtest/gtest.h>

#include <climits>

using namespace tess;

TEST(ServerCodes, ThereAndBack) {
    struct {
        int number, width;
        const char* code;
    } cases[] = {{0, 0, "0"},     {0, 2, "00"},     {63, 1, "_"},          {64, 1, "10"},
                 {4095, 2, "__"}, {4096, 2, "100"}, {INT_MAX, 0, "1_____"}};
    for (const auto& [number, width, code] : cases) {
        EXPECT_EQ(GetServerCode(number, width), code);
        EXPECT_EQ(DecodeServerCode(code), number);
    }
    EXPECT_EQ(DecodeServerCode("00q"), 10);
    EXPECT_EQ(DecodeServerCode(""), 0);
    EXPECT_EQ(DecodeServerCode("1+"), 63);
}
