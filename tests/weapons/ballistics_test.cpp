/*
 * Pins down the arithmetic of a shot: damage by character and cards, its loss over distance, the
 * limit on what a hit may take, scatter, and the filling of a clip. No scene is needed, as inputs
 * go in as arguments and results come back as values. Scatter alone is an object that carries
 * state from call to call.
 */
#include "game/weapons/ballistics.h"

#include "game/catalogue/CardsParamObj.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/rules/CharacterConfic.h"

#include <gtest/gtest.h>

using namespace tess;
using namespace tess::ballistics;

namespace {

using Kind = CardsParamObj::TypeBuffs;

// Makes a character with one bonus set; the kind serves as the index into the table of values.
CharacterConfic with(Kind kind, float value) {
    CharacterConfic conf;
    conf.value = std::make_shared<CharacterConfic::Values>();
    (*conf.value)[static_cast<size_t>(kind)] = value;
    return conf;
}

}

TEST(Ballistics, DamageGrowsWithTheCharacterAndItsCards) {
    WeaponParamsObj rifle;
    rifle.weaponGroup = WeaponGroup::assault;
    rifle.Damage = {20, 40};
    EXPECT_EQ(shotDamage(rifle, 0, 10, {}), 20);
    // 5 of 10 is halfway from 20 to 40. A bonus of 0.5 turns the 30 into 45, while the melee bonus
    // does nothing for an assault weapon.
    EXPECT_EQ(shotDamage(rifle, 5, 10, {}), 30);
    EXPECT_EQ(shotDamage(rifle, 5, 10, with(Kind::AddDamage, 0.5f)), 45);
    EXPECT_EQ(shotDamage(rifle, 5, 10, with(Kind::AddDamageMelee, 0.5f)), 30);

    WeaponParamsObj shotgun = rifle;
    shotgun.weaponGroup = WeaponGroup::shotgun;
    // 70 over eight pellets is 8.75, cut to 8.
    EXPECT_EQ(mostOfOneHit(shotgun, 70), 8);
    EXPECT_EQ(mostOfOneHit(rifle, 70), 70);
}

TEST(Ballistics, DamageFallsBehindTheFatalDistanceAndNeverGrows) {
    // Beyond 20 m the damage is divided by the metres in excess: 40 / 2 = 20 at 22 m, 40 / 4 = 10
    // at 24 m. Within the first excess metre a division would raise it, to 4000 at 20.01 m, so
    // there it stays at 40.
    struct {
        int damage;
        float distance;
        int left;
    } cases[] = {{40, 5, 40},  {40, 20, 40}, {40, 20.01f, 40}, {40, 21, 40},
                 {40, 22, 20}, {40, 24, 10}, {40, 1000, 0},    {0, 5, 0}};
    for (const auto& [damage, distance, left] : cases) EXPECT_EQ(damageAt(damage, distance, 20), left) << distance << " m";
    // The largest number that an int16_t holds.
    EXPECT_EQ(damageAt(100'000, 1, 20), 32767);
}

TEST(Ballistics, NobodyHurtsMoreThanHisWeaponDoes) {
    // The limit applies before a headshot doubles the damage, which is why 60 may exceed 40.
    // Protection takes its share of that: 60 * (1 - 0.5) = 30.
    struct {
        int sent;
        std::optional<int> most;
        bool isHeadshot;
        float protection;
        int taken;
    } cases[] = {
        {30, 40, false, 0, 30},                // from afar
        {9999, 40, false, 0, 40},              // a lie
        {30, 40, true, 0, 60},                 //
        {30, 40, true, 0.5f, 30},              // a helmet
        {30, 40, false, 0.1f, 27},             //
        {260, std::nullopt, false, 0, 260},    // a grenade is no weapon of the catalogue
        {-50, 40, false, 0, 0},                // nobody heals that way
    };
    for (const auto& hit : cases)
        EXPECT_EQ(damageTaken(hit.sent, hit.most, hit.isHeadshot, hit.protection), hit.taken) << hit.sent;
}

TEST(Ballistics, ShotsScatterMoreTheFasterTheyCome) {
    Scatter scatter;
    for (int shot = 0; shot < 100; ++shot) scatter.add(0.5f);
    EXPECT_EQ(scatter.degrees(), Scatter::most);
    // The copy starts from the same scatter, and its single 0.5 s lasts as long as ten steps of
    // 0.05 s.
    Scatter atLowRate = scatter;
    atLowRate.fade(2, 0.5f);
    for (int frame = 0; frame < 10; ++frame) scatter.fade(2, 0.05f);
    EXPECT_NEAR(scatter.degrees(), atLowRate.degrees(), 1e-3f) << "the frame rate changes nothing";
    EXPECT_LT(scatter.degrees(), Scatter::most / 2);
}

TEST(Ballistics, AReloadFillsTheClip) {
    // With false the clip gets its 30 though only 5 are left; with true it gets just those 5.
    EXPECT_EQ(reloaded({0, 5}, 30, false), (Rounds{30, 0}));
    EXPECT_EQ(reloaded({0, 5}, 30, true), (Rounds{5, 0}));
    EXPECT_EQ(reloaded({10, 90}, 30, true), (Rounds{30, 70}));
    // A clip that already holds more than 30 is left alone, and no round is lost.
    EXPECT_EQ(reloaded({80, 90}, 30, true), (Rounds{80, 90}));
    EXPECT_EQ(pickedUp(30, 10), (Rounds{10, 20}));
    EXPECT_EQ(pickedUp(7, 10), (Rounds{7, 0}));
}
