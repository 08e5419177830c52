#pragma once

#include "engine/base/List.h"

namespace tess {

// The experience that leads from the level before to this level.
float experienceStep(int level);

// The experience at which each level begins, from level 0 on.
List<int> experienceTable(int levels);

// Converts between experience and levels by such a table.
class ExperienceCurve {
public:
    List<int> levelExp;

    int GetExp(int level) const;                // experience at which the level begins
    int GetLevel(int exp, int levels) const;    // at most `levels`
    int GetExpToLevelUp(int level, int exp) const;
    int GetExpFromLevelUp(int level, int exp) const;
    float GetExpToLevelUpAlpha(int level, int exp) const;
};

}
