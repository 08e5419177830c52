#pragma once

#include "engine/ui/Toggle.h"
#include "game/menus/EquipItem.h"
#include "game/menus/WeaponsRoom.h"
#include "game/ui/prices.h"

namespace tess {

class Button;

// Everything that fits a place of the quick inventory: to be looked at, bought and put there.
class Items3DMenu : public EquipList {
    COMPONENT(Items3DMenu, EquipList)

public:
    List<Ref<Toggle>> filters;       // three pages of items, then three of weapons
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

    // A place opens the page that is meant for it, where its thing is chosen.
    void HideButtons(int slotKind, int filter, int itemNum);
    void EditPlace(int place) { place_ = place; }
    int SlotNum(const EquipItem& item) const;    // where it goes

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
    int selectedSlot = 0;     // the chosen filter
    int haveItemNum = -1;     // what the place has held when it was opened
    int place_ = -1;          // that was opened; none when the page was
};

}
