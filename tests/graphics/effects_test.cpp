/*
 * Puts particles, decals, lines, trails and world text through simulated time and checks what they
 * would draw. A test sets the fields of a component, lets frames pass, then reads counts, bounds
 * or the vertices gathered in a DrawList. Expected numbers follow from frames times step length,
 * so a different step would shift them.
 */
#include "engine/graphics/Decal.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/TextMesh.h"
#include "engine/graphics/Trail.h"
#include "testFont.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

class EffectsTest : public SceneTest {
protected:
    // Each step is 0.02 seconds, so 50 frames make one second.
    void frames(int count) {
        for (int i = 0; i < count; ++i) frame(0.02);
    }
    // Asks the live renderers for their items, as seen from five units behind the origin along +z.
    // An empty list means that nothing would be drawn.
    DrawList seen() {
        DrawList list(View(Matrix4(1), perspective(90, 1, 0.1f, 100), {0, 0, -5}, forward));
        for (const Renderer* renderer : Renderer::live()) renderer->collect(list);
        return list;
    }
};

TEST_F(EffectsTest, ParticlesComeAtTheirRateAndDieInTime) {
    ParticleSystem& system = object("smoke").add<ParticleSystem>();
    system.rate = 100;
    system.lifetime = {0.5f, 0.5f};
    system.speed = {0, 0};
    // 0.4 seconds at 100 a second give 40, and none has reached its end at 0.5 seconds yet.
    frames(20);
    EXPECT_NEAR(system.count(), 40, 3);
    frames(50);
    // Births and deaths now balance at 100 * 0.5 = 50.
    EXPECT_NEAR(system.count(), 50, 3);
    system.emits = false;
    // 0.6 seconds outlast the youngest particle. The emit below still works while emits is false.
    frames(30);
    EXPECT_EQ(system.count(), 0u);
    system.emit(3);
    EXPECT_EQ(system.count(), 3u);
    system.clear();
    // Set before stop(), so that the zero below is due to stop() and not to this flag.
    system.emits = true;
    system.stop();
    frames(5);
    EXPECT_EQ(system.count(), 0u);
    system.play();
    frames(5);
    EXPECT_GT(system.count(), 0u);
}

TEST_F(EffectsTest, ADetachedSystemLivesOnWhereItsParticlesWere) {
    Object& rocket = object("rocket");
    ParticleSystem& smoke = rocket.addChild("smoke").add<ParticleSystem>();
    smoke.rate = 100;
    smoke.speed = {0, 0};
    for (int i = 1; i <= 10; ++i) {
        rocket.transform().setPosition({0, 0, float(i)});
        frame();
    }
    // Particles stay where they were born, spread over z from 1 to 10, instead of moving along
    // with the rocket.
    EXPECT_GT(smoke.bounds().size.z, 7);
    // Must come before destroy(), or the smoke would go down with its parent.
    smoke.object().setParent(nullptr);
    smoke.stop();
    destroy(rocket);
    frame();
    EXPECT_GT(smoke.count(), 10u);
}

TEST_F(EffectsTest, ASpawnedEffectRemovesItselfWhenItsLastSystemIsDone) {
    Object& explosion = object("explosion");
    ParticleSystem& sparks = explosion.add<ParticleSystem>();
    ParticleSystem& smoke = explosion.addChild("smoke").add<ParticleSystem>();
    // Both are started by hand below, once their fields are set.
    for (ParticleSystem* system : {&sparks, &smoke}) system->playsWhenEnabled = false;
    sparks.vanishes = true;
    sparks.burst = smoke.burst = 10;
    sparks.lifetime = {0.1f, 0.1f};
    smoke.lifetime = {0.5f, 0.5f};
    sparks.play();
    smoke.play();
    Ref<Object> handle(explosion);
    // 0.3 seconds: the sparks ended at 0.1, but the smoke of the child lasts until 0.5 and keeps
    // the whole object alive.
    frames(15);
    EXPECT_EQ(sparks.count(), 0u);
    EXPECT_TRUE(handle);
    frames(15);
    EXPECT_FALSE(handle);
}

TEST_F(EffectsTest, TheLightOfAnExplosionFadesWithIt) {
    Object& explosion = object("explosion");
    Light& light = explosion.add<Light>();
    light.intensity = 4;
    ParticleSystem& system = explosion.add<ParticleSystem>();
    // Off while the fields are set, so that the burst starts with these values when it is enabled
    // again.
    system.setEnabled(false);
    system.light = light;
    system.burst = 10;
    system.lifetime = {0.2f, 0.2f};
    system.setEnabled(true);
    EXPECT_EQ(light.intensity, 4);
    // 0.1 of 0.2 seconds have passed, so half of the intensity of 4 is left.
    frames(5);
    EXPECT_NEAR(light.intensity, 2, 0.3f);
    frames(10);
    EXPECT_EQ(light.intensity, 0);
}

TEST_F(EffectsTest, FewDensePuffsStandForManyThatHideEachOther) {
    ParticleSystem& gas = object("gas").add<ParticleSystem>();
    gas.transform().setPosition({0, 0, 2});
    gas.speed = {0, 0};
    gas.size = {9, 9};    // each one fills the picture
    gas.colors = {Color{1, 1, 0, 0.2f}};
    // Returns a copy of the vertices, because the list that they come from ends with the call.
    auto puffs = [&] {
        DrawList list(View(Matrix4(1), perspective(90, 1, 0.1f, 100), zero, forward));
        gas.collect(list);
        return list.items().front().batch->vertices();
    };
    gas.emit(10);
    EXPECT_EQ(puffs().size(), 10 * 4u);
    // 0.2 * 255 = 51: ten puffs are few enough to be drawn as they are, with four corners each.
    EXPECT_EQ(puffs().front().color.a, 51);
    // Makes 320 in all, drawn by only about 34 quads. In exchange the densest has alpha 153, three
    // times the 51 from before.
    gas.emit(310);
    const std::vector<BatchVertex> few = puffs();
    EXPECT_NEAR(few.size() / 4, 34, 6);
    EXPECT_EQ(std::ranges::max(few, {}, [](const BatchVertex& corner) { return corner.color.a; }).color.a, 153);
}

TEST_F(EffectsTest, AVolumeGrowsWithItsObject) {
    Object& area = object("lift");
    area.transform().setLocalScale({10, 1, 2});
    ParticleSystem& system = area.add<ParticleSystem>();
    system.volume = one;
    system.speed = {0, 0};
    // Enough random places to come close to both ends of the volume, which the scale stretches to
    // 10 by 2.
    system.emit(300);
    EXPECT_NEAR(system.bounds().size.x, 10, 1);
    EXPECT_NEAR(system.bounds().size.z, 2, 0.4f);
}

TEST_F(EffectsTest, LinesTurnTheirFlatSideToTheCamera) {
    LineRenderer& line = object("laser").add<LineRenderer>();
    line.setPoint(0, {-1, 0, 0});
    line.setPoint(1, {1, 0, 0});
    line.width = {0.2f, 0.2f};
    DrawList list = seen();
    ASSERT_EQ(list.items().size(), 1u);
    Bounds bounds = list.items()[0].batch->bounds();
    // The line runs along x and the camera looks along z, so the width has to show in y and leave
    // no depth.
    EXPECT_NEAR(bounds.size.y, 0.2f, 1e-4f);
    EXPECT_NEAR(bounds.size.z, 0, 1e-4f);
    // Only the points 0 and 1 exist here, and setPoint() does not add another.
    EXPECT_THROW(line.setPoint(2, zero), std::out_of_range);
    line.setEnabled(false);
    EXPECT_TRUE(seen().items().empty());
}

TEST_F(EffectsTest, ATrailEndsWhereItsObjectWasSomeTimeAgo) {
    Object& blade = object("blade");
    Trail& trail = blade.add<Trail>();
    trail.seconds = 0.2f;
    for (int i = 0; i < 50; ++i) {
        blade.transform().setPosition({float(i), 0, 0});
        frame();
    }
    // One unit a frame: the 0.2 seconds that the trail remembers are ten frames, hence ten units.
    EXPECT_NEAR(trail.bounds().size.x, 10, 1.5f);
    trail.emits = false;
    frames(15);
    EXPECT_TRUE(seen().items().empty());
}

TEST_F(EffectsTest, ADecalShowsOneFrameFadesAndGoes) {
    Object& hole = object("hole");
    Decal& decal = hole.add<Decal>();
    // Enabled again only after its fields are set, as the life of the decal should start with
    // them.
    decal.setEnabled(false);
    decal.lifetime = 2;
    decal.columns = 4;
    decal.rows = 2;
    decal.frame = 5;
    decal.setEnabled(true);
    // 1.5 of 2 seconds. Alpha is at half here, where a steady fade over the whole life would have
    // left about 64.
    frames(75);
    DrawList list = seen();
    const BatchVertex& corner = list.items().at(0).batch->vertices().at(0);
    // Frame 5 of 4 x 2 is column 1 in row 1. Rows count from the top, so this is the lower one: u
    // = 1 / 4 and v = 0.
    EXPECT_EQ(corner.uv, Vector2(0.25f, 0));
    EXPECT_NEAR(corner.color.a, 127, 8);
    Ref<Object> handle(hole);
    // Brings the age to 2.1 seconds, past the lifetime, and the decal takes its object with it.
    frames(30);
    EXPECT_FALSE(handle);
}

TEST_F(EffectsTest, ATextInTheWorldFollowsItsFields) {
    TextMesh& plate = object("plate").add<TextMesh>();
    plate.font = testFont();
    plate.text = "nova";
    Bounds before = plate.bounds();
    EXPECT_NEAR(before.center.x, 0, 0.05f);
    // Fields are plain members, so the bounds have to notice a change by themselves at the next
    // call.
    plate.size *= 2;
    EXPECT_NEAR(plate.bounds().size.x, before.size.x * 2, 0.01f);
    plate.text.clear();
    EXPECT_TRUE(seen().items().empty());
}
