#pragma once

#include "engine/base/WallClock.h"
#include "game/progress/PackInfo.h"

namespace tess {

// The packs that are for sale, as the login reply lists them.
class PackBox {
public:
    static inline List<PackInfo> packs;

    // The packs that are worth buying for this player, starter packs first. `onlyVisible` leaves out packs of a single
    // thing, and packs without a price on this platform; the shop uses it.
    static List<PackInfo> list(bool onlyVisible);
    static List<PackInfo> starterPacks();                        // those that the menu lists together
    static PackInfo FindPackOfItem(const FastInventar& item);    // sells only this item; id 0: none

    static bool isWorthBuying(const PackInfo& pack);    // asks the function below that belongs to the pack's type
    static bool hasUseFor(const PackInfo& pack);        // false for an appearance of a character that the player doesn't own
    static int wearerOf(int look);                      // the character with this appearance
    static bool ValidateType0(const List<FastInventar>& items);                  // the player doesn't own the first thing
    static bool ValidateAll(const List<FastInventar>& items, bool skipitems);    // the player lacks one of them
    static bool ValidateStartePack(const PackInfo& pack);

    // Starter packs are sold for some days after the registration; for older accounts, from a fixed day on. Times are local.
    static DateTime starterBegin();
    static DateTime starterEnd();
    static void noteArrival(const PackInfo& pack);          // after the payment: the menu will show the pack's contents
    static void noteStarterBought(const PackInfo& pack);    // remembers a starter pack, on this device only
};

}
