#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "game/menus/EquipItem.h"

namespace tess {

class MainMenu;
class SlotItem;

// The page of the quick inventory, with the player's figure (a FigureStage) and a list of things that fit the chosen place.
class EquipMenu : public EquipList {
    COMPONENT(EquipMenu, EquipList)

public:
    List<Ref<Toggle>> filters;      // the places; each has a SlotItem
    List<InventarType> slotType;    // the kind of things for each place
    Ref<Label> title, about;        // name and description of the thing in the place
    Ref<Object> hint;               // shown when no other thing fits
    Ref<Button> takeOutBtn;

    void onItemSelect(const Ref<EquipItem>& item) override;
    void onFilter();
    void EditPlace(int place);
    void onTakeOutClick();
    void onMoreClick();
    void ItemsUpdate();

protected:
    void enabled() override;
    void update() override;

private:
    static Ref<MainMenu> menu();
    const SlotItem& slot() const;
    List<FastInventar> owned(InventarType kind) const;

    int place_ = 0;
};

}
