#pragma once

#include "engine/base/Asset.h"
#include "engine/base/List.h"

#include <map>

namespace tess {

class ItemDescObj;

// How often an avatar may still use each item in this life, and when again.
class ItemUses {
public:
    void renew(const List<Asset<ItemDescObj>>& items, bool isDeathmatch);
    float next() const { return next_; }    // game time, for whatever it is
    int left(int item, int owned) const;    // of those that the player owns
    bool take(int item, float now);         // one of them; false when it is too early or none is left

private:
    std::map<int, int> left_;
    float next_ = 0;
};

}
