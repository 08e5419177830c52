#include "game/server/QuickInventory.h"

#include "game/catalogue/GameCatalogue.h"
#include "game/catalogue/secondLife.h"
#include "game/server/PlayerGoods.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

FastInventar weapon(int number) { return {InventarType::weapons, number}; }
FastInventar item(int number) { return {InventarType::items, number}; }

class QuickInventoryTest : public testing::Test {
protected:
    enum { knife, pistol, rifle, launcher, bat };
    static constexpr int key = 4;

    QuickInventoryTest() {
        using enum WeaponGroup;
        for (const WeaponGroup group : {melee, WeaponGroup::pistol, assault, special, melee}) {
            catalogue.weaponParams.push_back(make<WeaponParamsObj>());
            catalogue.weaponParams.back()->weaponGroup = group;
            catalogue.weaponParams.back()->price = 100 * static_cast<int>(catalogue.weaponParams.size());
        }
        auto look = make<AppearanceDescObj>();
        look->weapons = {catalogue.weaponParams[bat], catalogue.weaponParams[rifle]};
        auto character = make<CharacterParamsObj>();
        character->appearanceObj = {look};
        catalogue.characters = {character};
        for (int number = 0; number <= 6; ++number) catalogue.itemDesc.push_back(make<ItemDescObj>());
        catalogue.itemDesc[key]->itemType = ShopItemType::keys;
        catalogue.numberRecords();
    }
    void own(std::initializer_list<int> weapons) {
        std::ranges::fill(goods.inventarWeapons, 0);
        for (int each : weapons) goods.inventarWeapons[each] = 1;
    }

    GameCatalogue catalogue;
    PlayerGoods goods;
    QuickInventory quick{catalogue};
};

}

TEST_F(QuickInventoryTest, ThingsKeepTheirSlotOrTakeTheFirstFreeOne) {
    EXPECT_EQ(quick.place(item(5)), 0);
    EXPECT_EQ(quick.place(item(6)), 1);
    EXPECT_EQ(quick.place(item(5)), 0);
    quick.fastInventar[1] = {InventarType::items, -1};
    EXPECT_EQ(quick.place(item(7)), 1) << "a kind without a number is a free slot";
    for (size_t slot = 2; slot < QuickInventory::quickSlots; ++slot) quick.place(item(static_cast<int>(10 + slot)));
    EXPECT_EQ(quick.place(item(8)), std::nullopt);
}

TEST_F(QuickInventoryTest, NewThingsTakeFreeSlotsOfTheirKind) {
    const FastInventar rented(InventarType::spec, 1);
    for (const FastInventar& thing :
         {weapon(rifle), rented, weapon(knife), item(5), weapon(rifle), weapon(launcher), item(6)})
        EXPECT_TRUE(quick.placeNew(thing));
    for (int full : {bat, pistol}) EXPECT_FALSE(quick.placeNew(weapon(full)));
    EXPECT_EQ(
        quick.fastInventar,
        (List<FastInventar>{weapon(knife), weapon(rifle), weapon(launcher), item(5), item(6), {}, rented, {}, {}, {}, {}}));
}

TEST_F(QuickInventoryTest, SavedSlotsHoldOnlyOwnedThingsForBattles) {
    own({knife, rifle});
    for (int owned : {secondLife, key, 5}) goods.inventarItems[owned] = 1;
    goods.inventarSpecItems[1] = 1;
    struct {
        List<FastInventar> saved, taken;
    } cases[] = {{{weapon(knife), weapon(rifle), item(5)}, {weapon(knife), weapon(rifle), item(5)}},
                 {{weapon(rifle), weapon(knife)}, {{}, weapon(knife)}},    // the first slot is for close quarters
                 {{weapon(bat), item(6)}, {{}, {}}},
                 {{item(secondLife), item(key)}, {{}, {}}},
                 {{weapon(255), item(255)}, {{}, {}}},
                 {{{InventarType::spec, 1}, {InventarType::spec, 0}}, {{InventarType::spec, 1}, {}}}};
    for (auto& [saved, taken] : cases) {
        saved.resize(QuickInventory::quickSlots);
        taken.resize(QuickInventory::quickSlots);
        quick.placeSaved(saved, goods);
        EXPECT_EQ(quick.fastInventar, taken);
        EXPECT_FALSE(quick.dropLost(goods));
    }
    EXPECT_THROW(quick.placeSaved(List<FastInventar>(QuickInventory::quickSlots + 1), goods), std::out_of_range);
}

TEST_F(QuickInventoryTest, AnItemThatIsUsedUpLeavesItsSlots) {
    quick.fastInventar = {item(5), weapon(5), item(5), {}, {}, {}, {}, {}, {}, {}, item(5)};
    quick.dropItem(5);
    EXPECT_EQ(quick.fastInventar, (List<FastInventar>{{}, weapon(5), {}, {}, {}, {}, {}, {}, {}, {}, item(5)}))
        << "the menu doesn't change the last slot";
}

TEST_F(QuickInventoryTest, AThingIsInOneSlotOnly) {
    List<FastInventar> slots{item(1), item(2)};
    EXPECT_FALSE(QuickInventory::checkDublicate(slots, item(1)));
    EXPECT_EQ(slots, (List<FastInventar>{{}, item(2)}));
    EXPECT_TRUE(QuickInventory::checkDublicate(slots, item(1)));
}

// Empty slots are filled from the look, which has a bat and a rifle. A pistol comes along when no gun is lent.
TEST_F(QuickInventoryTest, ABattleLendsWeaponsForEmptySlots) {
    struct {
        std::initializer_list<int> owned;
        List<FastInventar> slots, carried;
    } const cases[] = {
        {{}, {{}, {}, {}}, {weapon(bat), weapon(rifle), {}}},
        {{knife}, {weapon(knife), {}, {}}, {weapon(knife), weapon(rifle), {}}},
        {{launcher}, {{}, weapon(launcher), {}}, {weapon(bat), weapon(launcher), weapon(rifle)}},
        {{launcher}, {{}, {}, weapon(launcher)}, {weapon(bat), weapon(rifle), weapon(launcher)}},
        {{rifle}, {{}, {}, {}}, {weapon(bat), weapon(rifle), weapon(pistol)}},
        {{rifle}, {{}, weapon(rifle), {}}, {weapon(bat), weapon(rifle), weapon(pistol)}},         // not two rifles
        {{}, {weapon(knife), weapon(launcher), weapon(99)}, {weapon(bat), weapon(rifle), {}}},    // their rent has ended
    };
    for (const auto& each : cases) {
        own(each.owned);
        std::ranges::copy(each.slots, quick.fastInventar.begin());
        EXPECT_EQ(quick.weaponsForBattle(goods, 0), each.carried);
    }
}

TEST_F(QuickInventoryTest, TheBestGunIsTheMostExpensiveOneThatIsNoLauncher) {
    EXPECT_EQ(quick.placeOfBestGun({weapon(knife), weapon(pistol), weapon(rifle)}), 2);
    EXPECT_EQ(quick.placeOfBestGun({weapon(knife), weapon(pistol), weapon(launcher)}), 1);
    EXPECT_EQ(quick.placeOfBestGun({weapon(knife), {}, weapon(launcher)}), 2);
    EXPECT_EQ(quick.placeOfBestGun({weapon(knife), {}, {}}), -1);
    catalogue.weaponParams[pistol]->hidden = true;
    EXPECT_EQ(quick.placeOfBestGun({weapon(knife), weapon(pistol), weapon(rifle)}), 1) << "it comes only from cases";
}
