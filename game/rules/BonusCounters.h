#pragma once

#include "engine/base/List.h"

#include <array>

namespace tess {

enum class BonusVariableType;

// The achievements of this client's avatar in its current life. A count that passes a threshold of the table earns a bonus.
class BonusCounters {
public:
    int operator[](BonusVariableType kind) const { return counts_[static_cast<size_t>(kind)]; }
    void add(BonusVariableType kind, int count = 1) { set(kind, (*this)[kind] + count); }
    void set(BonusVariableType kind, int count);
    void addKill(int weaponType, bool headshot);
    void reset() { counts_ = {}; }

    List<int> earned;    // number of bonuses in this round, by row of the bonus table

private:
    std::array<int, 21> counts_{};
};

}
