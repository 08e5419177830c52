#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "game/catalogue/FastInventar.h"
#include "game/menus/ListItem.h"

namespace tess {

// Something for a place of the quick inventory, in a list.
class EquipItem : public ListItem {
    COMPONENT(EquipItem, ListItem)

public:
    Ref<Object> damnSprite;    // only zombies can use it
    Ref<Object> isSet;         // it is in the place that is being filled

    int itemId = -1;
    InventarType kind = InventarType::items;
    FastInventar fi() const { return {kind, itemId}; }
    void Invalidate() override;

protected:
    void click() override;
};

// A page that fills the quick inventory from such a list.
class EquipList : public Component {
    COMPONENT(EquipList, Component)

public:
    Ref<Grid> container;
    Asset<Template> itemTemplate;    // with an EquipItem

    virtual void onItemSelect(const Ref<EquipItem>&) {}

protected:
    void add(const FastInventar& thing);
    void put(const FastInventar& thing, int place);    // and out of its other place
    static bool isUsable(const FastInventar& thing);
    List<Ref<EquipItem>> items;
};

}
