#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/catalogue/FastInventar.h"

namespace tess {

// A weapon or an item in the showcase's list.
class EquipItem : public Component {
    COMPONENT(EquipItem, Component)

public:
    Ref<Label> title, state;
    Ref<Sprite> tx;
    Ref<Object> coin;          // before a price
    Ref<Object> damnSprite;    // only zombies can use it
    Ref<Object> isSet;         // it is in the place that is being filled

    int itemId = -1;
    InventarType kind = InventarType::items;
    FastInventar fi() const { return {kind, itemId}; }
    void Invalidate();
    void setSelected(bool is);

private:
    void click();
};

}
