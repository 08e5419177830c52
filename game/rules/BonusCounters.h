#pragma once

#include "engine/base/List.h"
#include "game/server/InventoryScript.h"

#include <array>

namespace tess {

// What the own player has done in this life. Passing a threshold of the bonus table earns that bonus.
class BonusCounters {
public:
    int operator[](BonusVariableType kind) const { return counts_[static_cast<size_t>(kind)]; }
    void add(BonusVariableType kind, int count = 1) { set(kind, (*this)[kind] + count); }
    void set(BonusVariableType kind, int count);
    void addKill(int weaponType, bool headshot);
    void reset() { counts_ = {}; }

    List<int> earned;    // by row of the bonus table, in this round

private:
    std::array<int, 21> counts_{};
};

}
