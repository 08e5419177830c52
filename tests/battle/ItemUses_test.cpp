/*
 * Checks how often items can be used in one life and how soon after each other.
 */
#include "game/rules/ItemUses.h"

#include "game/catalogue/ItemDescObj.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(ItemUses, AreLimitedInALifeAndTakeTheirTime) {
    auto grenade = make<ItemDescObj>(), mine = make<ItemDescObj>();
    grenade->availInDM = true;
    ItemUses uses;
    EXPECT_EQ(uses.left(0, 10), 0) << "before the first life";
    uses.renew({grenade, mine}, false);
    EXPECT_EQ(uses.left(0, 10), 5);
    EXPECT_EQ(uses.left(0, 2), 2) << "no more than are owned";

    // The wait is shared by the items: 1.9 seconds after the first use even another one is
    // refused, while 2 seconds are enough.
    EXPECT_TRUE(uses.take(0, 100));
    EXPECT_FALSE(uses.take(1, 101.9f)) << "whatever it is";
    for (int i = 1; i < 5; ++i) EXPECT_TRUE(uses.take(0, 100 + 2.f * static_cast<float>(i)));
    EXPECT_FALSE(uses.take(0, 200));

    // With true, only items with availInDM get uses.
    uses.renew({grenade, mine}, true);
    EXPECT_EQ(uses.left(0, 10), 5);
    EXPECT_EQ(uses.left(1, 10), 0) << "not in a free-for-all";
}
