/*
 * Checks a weapon's tables after loading and picks its current values from them by upgrade level.
 */
#include "game/catalogue/WeaponParamsObj.h"

#include <algorithm>

namespace tess {

void WeaponParamsObj::loaded() {
    if (clipSize.empty() || initialAmountArray.empty() || reloadTime.empty() || DeltaShotArray.empty() ||
        AccuracyArray.empty())
        throw std::invalid_argument("a table of the weapon is empty");
    // Damage may be empty, but one or three values are refused.
    if (!Damage.empty() && Damage.size() != 2) throw std::invalid_argument("Damage is for the first and for the last level");
}

void WeaponParamsObj::setLevels(int damage, int accuracy, int deltaShot, int clip) {
    auto cut = [](int level, size_t tableSize) {
        // The inner max keeps the upper bound at 0 for an empty table, as std::clamp needs bounds
        // in order. With four entries, level 9 becomes 3 and -1 becomes 0.
        return std::clamp(level, 0, std::max(static_cast<int>(tableSize) - 1, 0));
    };
    currentDamageIndex = cut(damage, Damage.size());
    currentAccuracyIndex = cut(accuracy, AccuracyArray.size());
    currentDeltaShotIndex = cut(deltaShot, DeltaShotArray.size());
    currentClipSizeIndex = cut(clip, clipSize.size());
    // The initial amount has no upgrades, so its first entry is used.
    initialAmountIndex = 0;
    if (!AccuracyArray.empty()) Accuracy = AccuracyArray[currentAccuracyIndex];
    if (!DeltaShotArray.empty()) DeltaShot = DeltaShotArray[currentDeltaShotIndex];
    if (!initialAmountArray.empty()) initialAmount = initialAmountArray[0];
}

}
