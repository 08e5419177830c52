#pragma once

#include "game/menus/ListItem.h"

namespace tess {

// The state of a weapon: owned, for sale, or the reason why it isn't.
bool ownsForGood(int weapon);
bool isForSale(int weapon);    // perhaps not yet for him
bool isPriced(int weapon);     // he could buy it now
std::string weaponState(int weapon);

// A weapon in a list, in the paint that it wears.
class WeaponItem : public ListItem {
    COMPONENT(WeaponItem, ListItem)

public:
    int weaponId = -1;
    void Invalidate() override;

protected:
    void click() override;
};

}
