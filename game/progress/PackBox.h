#pragma once

#include "engine/base/WallClock.h"
#include "game/progress/PackInfo.h"

namespace tess {

// The packs that are for sale, as the login reply lists them.
class PackBox {
public:
    static inline List<PackInfo> packs;

    // Those that are worth buying for this player, starter packs first. For a shop without packs of single things and
    // without those that the platform has no price for.
    static List<PackInfo> list(bool onlyVisible);
    static PackInfo FindPackOfItem(const FastInventar& item);    // that sells nothing else; id 0: none

    static bool isWorthBuying(const PackInfo& pack);    // by one of these, as its type says
    static bool hasUseFor(const PackInfo& pack);        // not for a look of somebody whom he doesn't have
    static int wearerOf(int look);                      // the character
    static bool ValidateType0(const List<FastInventar>& items);                  // the first one is new to him
    static bool ValidateAll(const List<FastInventar>& items, bool skipitems);    // one of them is
    static bool ValidateStartePack(const PackInfo& pack);

    // Starter packs are sold for a time after the registration; older accounts count from a set day. Local time.
    static DateTime starterBegin();
    static DateTime starterEnd();
    static void noteArrival(const PackInfo& pack);          // it was paid: the menu shows what was in it
    static void noteStarterBought(const PackInfo& pack);    // on this device
};

}
