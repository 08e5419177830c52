#pragma once

#include "engine/ui/Toggle.h"
#include "game/menus/EquipItem.h"
#include "game/menus/WeaponsRoom.h"
#include "game/ui/prices.h"

namespace tess {

class Button;

// Shows all things that fit a place of the quick inventory. The player can look at them, buy them and put them there.
class Items3DMenu : public EquipList {
    COMPONENT(Items3DMenu, EquipList)

public:
    List<Ref<Toggle>> filters;    // three pages of items, then three of weapons
    Ref<Label> title, about, amount, rangLock;
    Ref<PriceButton> buyBtn;
    Ref<Button> findBtn, useBtn, skinsBtn, takeOutBtn;

    void onItemSelect(const Ref<EquipItem>& item) override;
    void SelectItems();
    void WeaponsUpdate();
    void onBuyClick();
    void onFindClick();
    void onUseClick();
    void onTakeOutClick();
    void onSkinSetup();

    // Opens the page for a place of the quick inventory, with the place's thing selected.
    void HideButtons(int slotKind, int filter, int itemNum);
    void EditPlace(int place) { place_ = place; }
    int SlotNum(const EquipItem& item) const;    // the place for this thing

protected:
    void enabled() override;
    void disabled() override;

private:
    void onFilter();
    void makeItems();
    template<class Record>
    void makeItems(const List<Asset<Record>>& catalogue, InventarType kind);
    void showButtons(const EquipItem& item);

    Ref<EquipItem> selecteditem;
    Ref<WeaponsRoom> room_;
    int selectedSlot = 0;    // selected filter
    int haveItemNum = -1;    // thing in the place when the page opened
    int place_ = -1;         // place that is being filled; −1 when the page was opened without one
};

}
