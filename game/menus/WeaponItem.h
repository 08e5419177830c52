#pragma once

#include "game/menus/ListItem.h"

namespace tess {

// Whether the player owns a weapon, and whether he can buy it.
bool ownsForGood(int weapon);
bool isForSale(int weapon);    // the shop sells it, perhaps only from a higher level on
bool isPriced(int weapon);     // the player can buy it now
std::string weaponState(int weapon);

// A weapon in a list, shown with its current paint.
class WeaponItem : public ListItem {
    COMPONENT(WeaponItem, ListItem)

public:
    int weaponId = -1;
    void Invalidate() override;

protected:
    void click() override;
};

}
