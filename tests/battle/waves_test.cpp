#include "game/battle/waves.h"

#include <gtest/gtest.h>

#include <set>

using namespace tess;

namespace {

MonsterDesc kind(const char* name, int firstWave, float readiness, List<int> counts) {
    MonsterDesc kind;
    kind.go = GORef(name);
    kind.wave = firstWave;
    kind.prop = readiness;
    kind.waveCount = std::move(counts);
    return kind;
}

}

TEST(Waves, BringWhatTheirTableSays) {
    const List<MonsterDesc> kinds{kind("dog", 1, 0.5f, {0, 2}), kind("zombie", 0, 1, {4, 5})};
    std::vector<MonsterWave> first = selectMonsters(kinds, 0), second = selectMonsters(kinds, 1);
    ASSERT_EQ(first.size(), 1u);
    ASSERT_EQ(second.size(), 2u);
    EXPECT_EQ(second.front().prefabName, "zombie") << "the readiest first";
    EXPECT_EQ(numMonsters(second), 7);
    EXPECT_EQ(mostMonsters(second), 4 + 2);
    for (int i = 0; i < 4; ++i) EXPECT_EQ(nextMonster(first), "zombie");
    EXPECT_EQ(numMonsters(first), 0);
    EXPECT_EQ(nextMonster(first), "zombie") << "more players need more of them";
}

TEST(Waves, AHordeHasTheKindsOfItsWave) {
    const List<MonsterDesc> kinds{kind("zombie", 0, 1, {4, 5, 6}), kind("dog", 1, 0.5f, {0, 2}), kind("", 0, 1, {})};
    std::set<std::string> first, late;
    for (int i = 0; i < 60; ++i) {
        first.insert(monsterOfHorde(kinds, 0));
        late.insert(monsterOfHorde(kinds, 9));
    }
    EXPECT_EQ(first, std::set<std::string>{"zombie"});
    EXPECT_EQ(late, (std::set<std::string>{"dog", "zombie"}));
    EXPECT_EQ(monsterOfHorde({}, 0), "");
}

TEST(Waves, GoOnBehindTheEndOfTheTable) {
    const List<MonsterDesc> kinds{kind("zombie", 0, 0.9f, {4}), kind("boss", 9, 0.2f, {0})};
    const std::vector<MonsterWave> late = selectMonsters(kinds, 5);
    ASSERT_EQ(late.size(), 1u);
    EXPECT_GE(late.front().cnt, 1);
    EXPECT_LE(late.front().cnt, 6);
    std::vector<MonsterWave> none = selectMonsters({}, 0);
    EXPECT_EQ(nextMonster(none), "");
}
