#pragma once

#include "engine/base/Asset.h"
#include "engine/base/List.h"

#include <map>

namespace tess {

class ItemDescObj;

// Limits for the items of an avatar: uses left in this life, and the pause between two uses.
class ItemUses {
public:
    void renew(const List<Asset<ItemDescObj>>& items, bool isDeathmatch);
    float next() const { return next_; }    // game time from which items can be used again
    int left(int item, int owned) const;    // never more than the player owns
    bool take(int item, float now);         // uses one up; false when it is too early or none is left

private:
    std::map<int, int> left_;
    float next_ = 0;
};

}
