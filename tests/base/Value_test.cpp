/*
 * Checks how values convert between kinds, singly and in lists, and how tables merge.
 */
#include "engine/base/Value.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Value, NumbersKeepTheirWidthAndConvertWhenTheyFit) {
    EXPECT_EQ(Value(int16_t(7)).kind(), Value::Kind::int16);
    EXPECT_EQ(Value(int16_t(7)).as<int>(), 7);
    EXPECT_EQ(Value(300).as<float>(), 300.f);
    // A byte ends at 255; a number that doesn't fit throws and isn't cut off.
    EXPECT_THROW(Value(300).as<uint8_t>(), WrongKind);
    EXPECT_THROW(Value(1.5f).as<int>(), WrongKind);
    EXPECT_THROW(Value("7").as<int>(), WrongKind);
    // With a fallback, a wrong kind no longer throws.
    EXPECT_EQ(Value("7").as<int>(3), 3);
}

TEST(Value, ListsConvertItemByItem) {
    Value mixed(std::vector<Value>{1, int16_t(2)});
    EXPECT_EQ(mixed.as<List<int>>(), (List<int>{1, 2}));
    EXPECT_EQ(Value(List<std::string>{"a"}).kind(), Value::Kind::texts);
    EXPECT_THROW(Value(std::vector<Value>{1, "b"}).as<List<int>>(), WrongKind);
}

TEST(Table, MergeRemovesKeysWithAnEmptyValue) {
    Table table{{"b", 2}, {"a", 1}};
    // Entries are ordered by key, not as they were given.
    EXPECT_EQ(table.begin()->key, "a");
    table.merge({{"a", nullptr}, {"c", "new"}});
    EXPECT_EQ(table, (Table{{"b", 2}, {"c", "new"}}));
    // Looking up an absent key doesn't add it.
    EXPECT_TRUE(table["none"].empty() && !table.contains("none"));
}
