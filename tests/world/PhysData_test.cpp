/*
 * Checks the store of physical kinds per cell and the baking that fills it from cubes and items.
 * PhysData keeps blocks of 16 cells a side, and bakePhysics makes one out of a lit-free world read
 * through worldOf and a list of items.
 */
#include "game/world/cubePhysics.h"
#include "tests/world/WorldTest.h"

namespace tess {

// A cell belongs to the block below it, also for negative numbers: x = -1 lies in the block at
// -16, not at 0. Cells without an entry are air, whether their block exists or not.
TEST(PhysData, keepsBlocksThatHoldAnything) {
    PhysData phys;
    phys.set({0, 0, 0}, CubePhys::water);
    phys.set({-1, 0, 0}, CubePhys::ice);
    phys.set({16, 15, 40}, CubePhys::ledder);
    PhysData copy(phys.store());
    for (const PhysData* data : {&phys, &copy}) {
        EXPECT_EQ(data->areas().size(), 3u);
        EXPECT_EQ(data->areas()[1].corner, Cell(-16, 0, 0));
        EXPECT_EQ(data->get({0, 0, 0}), CubePhys::water);
        EXPECT_EQ(data->get({-1, 0, 0}), CubePhys::ice);
        EXPECT_EQ(data->get({15, 15, 15}), CubePhys::air);
        EXPECT_EQ(data->get({16, 15, 40}), CubePhys::ledder);
        EXPECT_EQ(data->get({-5000, 9, 9}), CubePhys::air);
    }
    Bytes damaged = phys.store();
    // A bad last byte must make the constructor throw instead of giving a wrong kind.
    damaged.back() = 9;
    EXPECT_ANY_THROW(PhysData{damaged});
}

TEST(cubePhysics, waterFallsAndItemsGiveTheirKindToAir) {
    MapFile map = emptyMap(32, 16, 16);
    map.world.grid.set(3, 4, 3, 3);
    map.world.grid.set(3, 10, 3, 128, 7);
    map.world.grid.set(20, 1, 1, 129);
    CubeWorld world = worldOf(std::move(map));
    // Four cases: an item in a solid cube, one in free air, one in falling water and one outside
    // the map. Just the second gives its kind; the water at y = 8 stays water.
    ItemPhys items[] = {{{3, 4, 3}, CubePhys::ice},
                        {{3, 3, 3}, CubePhys::ledder},
                        {{3, 8, 3}, CubePhys::ledder},
                        {{300, 3, 3}, CubePhys::ledder}};
    auto baked = bakePhysics(world, items);
    // Water at y = 10 fills the cells below it down to y = 5, above the solid cube at 4.
    for (int y = 5; y <= 10; ++y) EXPECT_EQ(baked->get({3, y, 3}), CubePhys::water);
    EXPECT_EQ(baked->get({3, 11, 3}), CubePhys::air);
    EXPECT_EQ(baked->get({3, 4, 3}), CubePhys::air);    // walls are for the colliders
    EXPECT_EQ(baked->get({3, 3, 3}), CubePhys::ledder);
    EXPECT_EQ(baked->get({20, 1, 1}), CubePhys::lava);
    // The blocks at x = 0 and x = 16; the item at x = 300 adds none.
    EXPECT_EQ(baked->areas().size(), 2u);
}

}
