#include "game/ai/monsters/monsterRules.h"

#include <gtest/gtest.h>

using namespace tess;
using namespace tess::monsters;

TEST(MonsterRules, PreyIsTheNearestThatItKnowsOf) {
    const Vector3 behind(0, 0, -3), ahead(0, 0, 20), aside = rotationAbout(up, 61) * Vector3(0, 0, 10), far(0, 0, 51);
    Senses calm, angry;
    angry.isAngry = true;
    struct Case {
        const char* what;
        const Senses& senses;
        std::vector<Prey> all;
        std::optional<size_t> chosen;
    };
    for (const Case& c : {Case{"nobody", angry, {}, {}}, Case{"ahead", calm, {{behind}, {ahead}}, 1},
                          Case{"anywhere", angry, {{behind}, {ahead}}, 0}, Case{"too far aside", calm, {{aside}}, {}},
                          Case{"too far", calm, {{far}}, {}}, Case{"far, but known", angry, {{far}}, 0},
                          Case{"the first of two", angry, {{ahead}, {-ahead}}, 0},
                          Case{"neither dead nor a friend", angry, {{behind, false}, {behind, true, true}, {far}}, 2}})
        EXPECT_EQ(choosePrey(c.senses, c.all), c.chosen) << c.what;
}

TEST(MonsterRules, AHitCountsByWhereItMeets) {
    const Toughness usual;
    EXPECT_EQ(damageAt(HitArea::head, 30, usual), 120);
    EXPECT_EQ(damageAt(HitArea::left, 30, usual), 6);
    EXPECT_EQ(damageAt(HitArea::anywhere, 30, usual), 30);
    EXPECT_EQ(areaOf(zero, forward, {-1, 1, 0}), HitArea::left);
    EXPECT_EQ(areaOf(zero, forward, {1, 1, 0}), HitArea::right);
}

TEST(MonsterRules, WhoHasHelpedGetsHisShare) {
    EXPECT_EQ(pointsForShare(25, 100, 10), 3);
    EXPECT_EQ(pointsForShare(0, 100, 10), 0);
    EXPECT_EQ(pointsForShare(900, 100, 10), 10);
}
