#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

// Whether the player has a weapon, and what stands between him and it otherwise.
bool ownsForGood(int weapon);
bool isPriced(int weapon);    // he could buy it now
std::string weaponState(int weapon);

// A weapon in a list, in the paint that it wears.
class WeaponItem : public Component {
    COMPONENT(WeaponItem, Component)

public:
    Ref<Label> title, state;
    Ref<Sprite> tx;
    Ref<Object> coin;    // before a price

    int weaponId = -1;
    virtual void Invalidate();
    void setSelected(bool is);

protected:
    virtual void click();
    void show(const std::string& name, Name picture, const std::string& state, bool isPrice);
};

}
