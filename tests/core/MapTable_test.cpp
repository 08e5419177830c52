#include "game/core/MapTable.h"
#include "game/core/experience.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(MapTable, FindsMapsAndDrawsAllButTheLast) {
    MapTable table;
    table.maps.resize(4);
    for (int i : {0, 1, 3}) table.maps[i].gameTypesFlags = 1 << 2 | 1 << 4 * (i == 3);
    table.maps[2].sceneName = "Yard";
    table.number();
    EXPECT_EQ(table.find("Yard")->Id, 2);
    EXPECT_EQ(table.find(MapId(2)), table.find("Yard"));
    for (MapId id : {MapId(4), MapId(-1), noMapYet}) EXPECT_FALSE(table.find(id));
    for (int i = 0; i < 50; ++i) EXPECT_LT(table.random(GameType::shooter), 2);
    EXPECT_EQ(table.random(GameType::teams), 3) << "the only one";
    EXPECT_EQ(table.random(GameType::bomb), noMapYet);
}

TEST(MapTable, WavesAreCutToTheirLimit) {
    List<MonsterDesc> monsters(2);
    monsters[0].waveCount = {30, 30, 30};
    monsters[1].waveCount = {10, 10, 10};
    monsters[1].wave = 1;
    limitWaves(monsters);
    // 6 in all for wave 0, 6 for wave 1, 7 for wave 2.
    EXPECT_EQ(monsters[0].waveCount, (List<int>{6, 4, 5}));
    EXPECT_EQ(monsters[1].waveCount, (List<int>{0, 2, 2}));
}

TEST(Experience, TheCurve) {
    ExperienceCurve curve{experienceTable(3000)};
    struct {
        int level, exp;
    } cases[] = {{0, 0}, {1, 500}, {5, 2750}, {10, 7000}, {30, 70000}};
    for (const auto& [level, exp] : cases) EXPECT_EQ(curve.GetExp(level), exp);
    EXPECT_EQ(curve.GetLevel(499, 30), 0);
    EXPECT_EQ(curve.GetLevel(500, 30), 1);
    EXPECT_EQ(curve.GetLevel(-5, 30), 0);
    EXPECT_EQ(curve.GetLevel(1'000'000, 30), 30);
    EXPECT_EQ(curve.GetExpToLevelUp(3, 100), 2000);
    EXPECT_EQ(curve.GetExpToLevelUp(3, 1600), 500);
    EXPECT_FLOAT_EQ(curve.GetExpToLevelUpAlpha(3, 1600), 0.2f);
}
