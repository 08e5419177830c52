#include "game/rules/ItemUses.h"

#include "game/catalogue/ItemDescObj.h"

#include <algorithm>

namespace tess {

namespace {

constexpr int spare = 3;      // uses added to those of the catalogue
constexpr float pause = 2;    // seconds
constexpr int slowItem = 104;
constexpr float slowPause = 10;

}

void ItemUses::renew(const List<Asset<ItemDescObj>>& items, bool isDeathmatch) {
    for (size_t i = 0; i < items.size(); ++i) {
        const ItemDescObj& item = *items[i];
        const bool isAllowed = item.availInDM || !isDeathmatch;
        left_[static_cast<int>(i)] = isAllowed && !item.maxUseCnt.empty() ? item.maxUseCnt.front() + spare : 0;
    }
}

int ItemUses::left(int item, int owned) const {
    const auto known = left_.find(item);
    return known != left_.end() ? std::min(known->second, owned) : 0;
}

bool ItemUses::take(int item, float now) {
    if (now < next_ || left(item, 1) < 1) return false;
    next_ = now + (item == slowItem ? slowPause : pause);
    --left_[item];
    return true;
}

}
