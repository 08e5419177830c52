#include "game/core/experience.h"

#include "engine/base/maths.h"

namespace tess {

float experienceStep(int level) {
    static constexpr struct {
        int from;
        float step;
    } steps[] = {{30, 10000}, {29, 8000}, {25, 5000}, {20, 2500}, {15, 1500}, {10, 1250}, {5, 750}, {1, 500}};
    for (const auto& [from, step] : steps) {
        if (level >= from) return step;
    }
    return 0;
}

List<int> experienceTable(int levels) {
    List<int> table;
    float sum = 0;
    for (int level = 0; level < levels; ++level) table.push_back(roundedToInt(sum += experienceStep(level)));
    return table;
}

int ExperienceCurve::GetExp(int level) const {
    if (level <= 0) return 0;
    return roundedToInt(static_cast<float>(levelExp[level - 1]) + experienceStep(level));
}

int ExperienceCurve::GetLevel(int exp, int levels) const {
    int level = 0;
    while (level < levels && GetExp(level + 1) <= exp) ++level;
    return level;
}

int ExperienceCurve::GetExpToLevelUp(int level, int exp) const {
    int begin = GetExp(level), end = GetExp(level + 1);
    return exp < begin ? end : end - begin;
}

int ExperienceCurve::GetExpFromLevelUp(int level, int exp) const {
    int begin = GetExp(level);
    return exp < begin ? exp : exp - begin;
}

float ExperienceCurve::GetExpToLevelUpAlpha(int level, int exp) const {
    return static_cast<float>(GetExpFromLevelUp(level, exp)) / static_cast<float>(GetExpToLevelUp(level, exp));
}

}
