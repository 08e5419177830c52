#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "game/menus/EquipItem.h"

namespace tess {

class MainMenu;
class SlotItem;

// The page of the quick inventory, beside the figure that carries it (a FigureStage). Its list has the things that fit the chosen place.
class EquipMenu : public EquipList {
    COMPONENT(EquipMenu, EquipList)

public:
    List<Ref<Toggle>> filters;    // the places, each with a SlotItem
    List<InventarType> slotType;  // what each of them takes
    Ref<Label> title, about;      // of what is in the place
    Ref<Object> hint;             // there is nothing else for it
    Ref<Button> takeOutBtn;

    void onItemSelect(const Ref<EquipItem>& item) override;
    void onFilter();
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
