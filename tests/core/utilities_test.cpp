#include "engine/base/Clock.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/IntMap.h"
#include "game/core/RandomExtensions.h"
#include "game/core/TryConvert.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(TryConvert, NeverFails) {
    struct {
        MaybeText text;
        int otherwise, expected;
    } cases[] = {{"12.7", 5, 12},      {"-3.9", 0, -3}, {"1,234.5", 0, 1234},    {"1e3", 9, 9},
                 {"abc", 4, 4},        {"", 4, 4},      {" 42 ", 0, 42},         {"+7", 0, 7},
                 {"3000000000", 7, 7}, {"3e9.", 7, 7},  {"-3000000000.0", 7, 7}, {{}, 3, 3}};
    for (const auto& [text, otherwise, expected] : cases) EXPECT_EQ(TryConvert::ToInt32(text, otherwise), expected) << *text;

    EXPECT_EQ(TryConvert::ToInt("12.5", 6), 6);
    EXPECT_EQ(TryConvert::ToInt({}, 6), 0);
    EXPECT_EQ(TryConvert::HexToInt32("0xFFFFFFFF"), -1);
    EXPECT_EQ(TryConvert::HexToInt32("100000000", 3), 3);
    EXPECT_EQ(TryConvert::ToFloat("0,5", 1), 5);
    EXPECT_EQ(TryConvert::ToFloat("0.5", 1), 0.5f);
    EXPECT_EQ(TryConvert::ToFloat("half", 1), 1);
    EXPECT_EQ(TryConvert::ToInt16(65537), 1);
}

TEST(DataUtils, ReadsTextsAndExtendsTimes) {
    EXPECT_EQ(DataUtils::StringToKwp("3;100;7;2"), (List<std::pair<int, int>>{{3, 100}, {7, 2}}));
    for (const char* bad : {"1;2;3", "", "1;x"}) EXPECT_THROW(DataUtils::StringToKwp(bad), std::invalid_argument);
    EXPECT_EQ(DataUtils::IntParseFast("RankName[12]"), 12);
    EXPECT_EQ(DataUtils::IntParseFast("1:2"), 202);
    EXPECT_EQ(DataUtils::TimeAdd(1, 86400), 1);
    EXPECT_EQ(DataUtils::TimeAdd(1000, 86400), 87400);
    EXPECT_EQ(DataUtils::TimeAdd(-5, 10), static_cast<int>(gameTime()) + 10);
    List<int> numbers{5, 1, 3, 2};
    EXPECT_EQ(DataUtils::Median(numbers), 2);
    EXPECT_EQ(DataUtils::Join(numbers, ','), "1,2,3,5");
}

TEST(IntDict, AMissingKeyReadsAsZeroAndStaysMissing) {
    IntDict counts;
    EXPECT_EQ(counts[5], 0);
    EXPECT_TRUE(counts.empty());
    counts.set(5, 2);
    EXPECT_EQ(counts.ToString(), "5 2");
}

TEST(AuxFunc, WeakerTeamsAreLikelier) {
    // Weights 3 and 1.
    EXPECT_EQ(AuxFunc::SelectWithChance({1, 3, 0, 0}, 0.75f), 0);
    EXPECT_EQ(AuxFunc::SelectWithChance({1, 3, 0, 0}, 0.76f), 1);
    EXPECT_EQ(AuxFunc::SelectWithChance({0, 0, 4, 0}, 0.5f), 2);
    EXPECT_EQ(AuxFunc::SelectWithChance({0, 0, 0, 0}, 0.5f), 0);
    EXPECT_EQ(StringExtensions::Split("a1Bc2", 3), List<std::string>{"a1B"});
    EXPECT_TRUE(StringExtensions::Split("a1B", 0).empty());
    List<int> pair{1, 2};
    EXPECT_EQ(RandomExtensions::ShuffleCode(pair, 4), (List<int>{2, 1}));
}
