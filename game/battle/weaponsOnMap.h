#pragma once

#include "engine/base/maths.h"
#include "game/rules/HideConfigObject.h"

#include <set>
#include <vector>

namespace tess {

Vector3 takeAny(std::vector<Vector3>& places);

// Creates a random set of these weapons, for the whole room. Each one takes a place from the list.
void layOutWeapons(const List<HideConfigObject::WeaponConfig>& rows, std::vector<Vector3>& places);

// Knows who has found a gun in this round. A changed master could lay out no weapons, or take them away again.
class FoundGuns {
public:
    void look();    // in each frame
    void forget() { armed_.clear(); }
    bool areMissing() const;    // people without a gun find none where the map has its places

private:
    std::set<int> armed_;    // network ids of avatars
};

}
