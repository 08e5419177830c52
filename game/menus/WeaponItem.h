#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

// Whether the player has a weapon, and what stands between him and it otherwise.
bool ownsForGood(int weapon);
bool isPriced(int weapon);    // he could buy it now
std::string weaponState(int weapon);

// A weapon in the arsenal's list.
class WeaponItem : public Component {
    COMPONENT(WeaponItem, Component)

public:
    Ref<Label> title, state;
    Ref<Sprite> tx;
    Ref<Object> coin;    // before a price

    int weaponId = -1;
    void Invalidate();
    void setSelected(bool is);

private:
    void click();
};

}
