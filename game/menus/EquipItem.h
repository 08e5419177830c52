#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "game/catalogue/FastInventar.h"
#include "game/menus/ListItem.h"

namespace tess {

// A thing that fits a place of the quick inventory, in a list.
class EquipItem : public ListItem {
    COMPONENT(EquipItem, ListItem)

public:
    Ref<Object> damnSprite;    // mark of things that only zombies can use
    Ref<Object> isSet;         // marks the thing that is already in this place

    int itemId = -1;
    InventarType kind = InventarType::items;
    FastInventar fi() const { return {kind, itemId}; }
    void Invalidate() override;

protected:
    void click() override;
};

// Base of the pages that fill the quick inventory from a list.
class EquipList : public Component {
    COMPONENT(EquipList, Component)

public:
    Ref<Grid> container;
    Asset<Template> itemTemplate;    // has an EquipItem

    virtual void onItemSelect(const Ref<EquipItem>&) {}

protected:
    void add(const FastInventar& thing);
    void put(const FastInventar& thing, int place);    // also removes the thing from its former place
    List<Ref<EquipItem>> items;
};

}
