/*
 * Shoots bullets of several kinds and sets off blasts among dummies, then reads the damage,
 * freezing and order of hits that the dummies noted. shoot() puts a bullet at the origin, hands it
 * the damage and lets one frame pass, after which the hits are expected to be in. Other tests call
 * explode() directly. The last two follow the lines drawn for a shot over several frames and
 * repeated shots.
 */
#include "engine/graphics/LineRenderer.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/RigidBody.h"
#include "game/core/CachedObject.h"
#include "game/core/GameLayer.h"
#include "game/rules/Pawn.h"
#include "game/weapons/BulletExplosiveScript.h"
#include "game/weapons/FreezeBullet.h"
#include "game/weapons/ShotgunBulletScript.h"
#include "game/weapons/blast.h"
#include "game/weapons/traces.h"
#include "tests/physics/PhysicsTest.h"

using namespace tess;

namespace {

class PawnTarget : public Pawn {
    COMPONENT(PawnTarget, Pawn)

public:
    std::vector<int> hits;
    float frozenFor = 0;
    int turn = 0;    // in the order of all hits

    void ApplyDamage(const Asset<DamageMessage>& hit) {
        // One counter for all dummies and all tests, so turns can be compared with each other but
        // mean nothing as absolute numbers.
        static int turns = 0;
        turn = ++turns;
        hits.push_back(hit->damage);
    }
    void Freeze(const Asset<FreezeStruct>& freeze) { frozenFor = freeze->freezeTime; }
};
void PawnTarget::describe(Describe<PawnTarget>& dummy) {
    dummy.method("ApplyDamage", &PawnTarget::ApplyDamage).method("Freeze", &PawnTarget::Freeze);
}

class Projectiles : public PhysicsTest {
protected:
    // The cache is reached through a static call and is emptied here, so that no test starts with
    // objects left by another.
    ~Projectiles() override { CachedObject::ClearCache(); }

    // Half a metre wide, its front at that distance.
    PawnTarget& dummyAt(float distance, int layer = GameLayer::Bones, float x = 0) {
        Object& made = object("Target", {x, 0, distance + 0.25f}, layer);
        made.add<BoxCollider>().setSize({0.5f, 0.5f, 0.5f});
        return made.add<PawnTarget>();
    }
    template<class Bullet>
    void shoot(int16_t damage, float fatalDistance = 1000, const Ref<Pawn>& shooter = {}) {
        auto& bullet = object("Bullet", zero).add<Bullet>();
        // Shooter, end point and fatal distance are in place before SetDamageParam hands over the
        // hit.
        bullet.shooter = shooter;
        bullet.shotPoint = {0, 0, 300};
        bullet.fatalDistance = fatalDistance;
        auto hit = make<DamageMessage>();
        hit->damage = damage;
        bullet.SetDamageParam(hit);
        frame();
    }
};

}

TEST_F(Projectiles, ABulletIsWorthLessFarAwayAndNeverHitsItsShooter) {
    PawnTarget& shooter = dummyAt(0.5f);
    PawnTarget& target = dummyAt(22);
    // The target at 22 is within 40 and takes all of the damage; with 20 it is 2 m beyond and
    // takes 40 / 2 = 20. The shooter stands in the line of fire at 0.5, so both bullets have to
    // pass him.
    shoot<BulletScript>(40, 40, shooter);
    shoot<BulletScript>(40, 20, shooter);
    EXPECT_EQ(target.hits, (std::vector{40, 20}));
    EXPECT_TRUE(shooter.hits.empty());
}

TEST_F(Projectiles, AShotgunIsForShortDistances) {
    PawnTarget& target = dummyAt(3);
    // Wide enough for all the scattered pellets. The depth stays 0.5, which keeps the front at 3.
    target.get<BoxCollider>()->setSize({2, 2, 0.5f});
    shoot<ShotgunBulletScript>(80, 12);
    // With round brackets this is eight hits of 10 each, not the two numbers 8 and 10.
    EXPECT_EQ(target.hits, std::vector(8, 10));
    target.hits.clear();
    shoot<ShotgunBulletScript>(80, 1);
    EXPECT_EQ(target.hits, std::vector(8, 5)) << "two metres past its range, half is left";
}

TEST_F(Projectiles, AnExplosiveOneHurtsWhoIsNear) {
    PawnTarget& middle = dummyAt(10, GameLayer::Player);
    PawnTarget& beside = dummyAt(10, GameLayer::Player, 1.25f);
    PawnTarget& away = dummyAt(10, GameLayer::Player, 3);
    // Its centre is a metre above the impact, so the blast has to drive it upwards.
    auto& crate = solid("Crate", {0, 1, 10});
    Ref<RigidBody> body = crate.object().add<RigidBody>();
    shoot<BulletExplosiveScript>(60);
    ASSERT_EQ(middle.hits, std::vector{60});
    ASSERT_EQ(beside.hits.size(), 1u);
    // The near side of this box is at x = 1.25 - 0.25 = 1, a metre from the impact, where half of
    // the 60 is left. The third box begins at 2.75 and gets nothing.
    EXPECT_NEAR(beside.hits[0], 30, 1);
    EXPECT_TRUE(away.hits.empty());
    step();
    EXPECT_GT(body->velocity().y, 0);
}

TEST_F(Projectiles, ABlastHurtsEachVictimOnceAndNobodyBehindAWall) {
    DamageMessage hit;
    hit.damage = 100;
    // With a radius of 10, dummies at 5 and 8 take the full 100, the one at 8.5 takes 100 * (1 -
    // 8.5 / 10) = 15, and 10.1 is out of reach.
    const std::pair<float, std::vector<int>> cases[] = {{5, {100}}, {8, {100}}, {8.5f, {15}}, {10.1f, {}}};
    for (const auto& [distance, expected] : cases) {
        PawnTarget& target = dummyAt(distance, GameLayer::Player);
        target.object().add<NetworkView>();
        // A second collider on the same victim, which must not bring him a second hit.
        target.object().addChild("part").add<BoxCollider>().setSize(Vector3(0.1f));
        explode(zero, {.radius = 10}, hit);
        ASSERT_EQ(target.hits.size(), expected.size()) << distance;
        if (!expected.empty()) EXPECT_NEAR(target.hits[0], expected[0], 1) << distance;
        // The victim has to be gone before the next case, so that each blast has a single dummy in
        // range.
        destroy(target.object());
        frame();
    }
    // At 6 he would take the full 100 if the wall at 3 did not cover him.
    PawnTarget& hidden = dummyAt(6, GameLayer::Player);
    solid("Wall", {0, 0, 3}, GameLayer::World);
    explode(zero, {.radius = 10}, hit);
    EXPECT_TRUE(hidden.hits.empty());
}

// Hits by a dead avatar don't count.
TEST_F(Projectiles, ABlastThatKillsItsMakerHurtsTheOthersFirst) {
    PawnTarget* targets[] = {&dummyAt(3, GameLayer::Player), &dummyAt(5, GameLayer::Player)};
    for (int i : {0, 1}) targets[i]->object().add<NetworkView>().id = i + 1;
    DamageMessage hit;
    hit.damage = 100;
    // Each of the two is the maker once, the nearer and the farther, so an order by distance or by
    // creation would fail in one of the rounds. id_killer equals the id of the maker's view.
    for (int maker : {0, 1}) {
        hit.id_killer = maker + 1;
        explode(zero, {.radius = 10}, hit);
        EXPECT_LT(targets[1 - maker]->turn, targets[maker]->turn);
    }
}

TEST_F(Projectiles, AFreezingOneStopsItsVictim) {
    PawnTarget& target = dummyAt(10, GameLayer::Player);
    shoot<FreezeBullet>(0);
    EXPECT_EQ(target.frozenFor, 0) << "somebody else's shot";
    shoot<FreezeBullet>(10);
    EXPECT_EQ(target.hits.back(), 10);
    EXPECT_EQ(target.frozenFor, 1);
    solid("Wall", {0, 0, 5}, GameLayer::World);
    // Still 1 from the shot before; without the reset the last check could not show that the wall
    // stopped this bullet.
    target.frozenFor = 0;
    shoot<FreezeBullet>(10);
    EXPECT_EQ(target.frozenFor, 0);
}

TEST_F(Projectiles, AStreakRunsToWhereTheShotEnded) {
    Object& trace = object("Bullet", zero).addChild("trace");
    LineRenderer& line = trace.add<LineRenderer>();
    auto& streak = trace.add<BulletTraceScript>();
    streak.SetBulletTrace({0, 0, 100});
    for (int i = 0; i < 20; ++i) frame();
    // The rear of the streak moves 4 per frame, 80 in 20 frames, and its front is 3 ahead.
    EXPECT_NEAR(line.points[0].z, 80, 0.1f);
    EXPECT_NEAR(line.points[1].z, 83, 0.1f);
    streak.SetBulletTrace({0, 0, 100});    // of the next shot, which must not end with the one before
    // The first streak had 5 frames left to reach 100, so a line that is on after 10 belongs to
    // the second. After 27 frames that one would be at 108, past its end, and the line is off.
    for (int i = 0; i < 10; ++i) frame();
    EXPECT_TRUE(line.isEnabled());
    for (int i = 0; i < 17; ++i) frame();
    EXPECT_FALSE(line.isEnabled());
    // A streak of no length leaves the line off.
    streak.SetBulletTrace(zero);
    EXPECT_FALSE(line.isEnabled());
}

TEST_F(Projectiles, ABeamIsThereAgainForTheNextShot) {
    Object& bullet = object("Bullet", zero);
    Ref<LineRenderer> line = bullet.addChild("beam").add<LineRenderer>();
    Ref<LaserTraceScript> beam = line->object().add<LaserTraceScript>();
    frame();
    EXPECT_FALSE(line->isEnabled());
    for (int shot = 0; shot < 2; ++shot) {
        beam->SetBulletTrace({0, 0, 9});
        EXPECT_TRUE(line->isEnabled());
        EXPECT_EQ(line->points[1], Vector3(0, 0, 9));
        for (int i = 0; i < 30; ++i) frame();
        // The component has to outlast its own beam, as the next round uses it again.
        ASSERT_TRUE(beam);
        EXPECT_FALSE(line->isEnabled());
    }
    // Taken away from its bullet, the beam is destroyed by the next frame, and the Ref then tests
    // false.
    line->object().setParent(nullptr);
    frame();
    EXPECT_FALSE(beam);
}
