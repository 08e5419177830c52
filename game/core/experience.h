#pragma once

#include "engine/base/List.h"

namespace tess {

// What it takes to get from the level before to this one.
float experienceStep(int level);

// Where each level begins, from level 0 on.
List<int> experienceTable(int levels);

// The curve of a player's levels over such a table.
class ExperienceCurve {
public:
    List<int> levelExp;

    int GetExp(int level) const;                  // with which the level begins
    int GetLevel(int exp, int levels) const;      // up to the number of levels
    int GetExpToLevelUp(int level, int exp) const;
    int GetExpFromLevelUp(int level, int exp) const;
    float GetExpToLevelUpAlpha(int level, int exp) const;
};

}
