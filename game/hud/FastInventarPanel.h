#pragma once

#include "engine/base/List.h"
#include "engine/ui/Delegates.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/catalogue/FastInventar.h"

namespace tess {

// The kind of things that a slot of the equipment page takes.
enum class SlotKind { MELEE = 1, PISTOL, GUN, EXPLOSIVE, ITEM, ANY, SPEC };
inline EnumNames enumNames(SlotKind) {
    return {{"MELEE", 1}, {"PISTOL", 2}, {"GUN", 3}, {"EXPLOSIVE", 4}, {"ITEM", 5}, {"ANY", 6}, {"SPEC", 7}};
}

// A place of the quick inventory, with the picture of the thing in it.
class SlotItem : public Component {
    COMPONENT(SlotItem, Component)

public:
    static inline Ref<SlotItem> current;    // the slot whose click is being handled

    Ref<Label> id, cnt, name;
    Ref<tess::Sprite> tx;
    static constexpr int itemPages = 3;    // the showcase has pages for items, and then those for weapons
    int index = 0;                         // page of the showcase that a click on the empty slot opens
    int place = 0;                         // place in the quick inventory
    SlotKind kind = SlotKind::ANY;
    std::string itemname;    // localised
    Delegates onClick;

    const FastInventar& invItem() const { return _invItem; }
    void setInvItem(const FastInventar& item);
    void setCount(int count);
    void setPlace(int number);
    void showPlace();     // shows the profile's thing at this place; pale when only the appearance lends it
    void SelectSlot();    // lists the things that fit into this slot, in the menu
    void mark(bool on);
    bool accepts(const FastInventar& item) const;    // some slots take only melee weapons or only guns

private:
    void click();
    void hint(bool on);
    int page() const;
    FastInventar _invItem{-2, 0};
    bool isLent_ = false;
};

// The slots of the quick inventory. While a thing waits to be placed, a click puts it into the slot. Otherwise a click on an
// editable panel empties the slot; on other panels it opens the showcase, or takes the thing in hand during a battle.
class FastInventarPanel : public Component {
    COMPONENT(FastInventarPanel, Component)

public:
    Ref<Object> arrows;    // point at the slots while the player has to choose one
    bool editable = true;
    int slotOffset = 0;    // place of the first slot
    List<Ref<SlotItem>> slots;
    FastInventar currentItem;

    void SelectSlot(const FastInventar& item);
    void stop();

protected:
    void start() override;
    void enabled() override;
    void update() override;

    virtual List<FastInventar>& fastInventar();
    virtual int placeOf(size_t slot) const { return static_cast<int>(slot) + slotOffset; }
    virtual void Invalidate();

private:
    void NameSlots();
    void onSlotClick();
    void put(FastInventar item, int place);
    void choose(int kind, int number) { SelectSlot({kind, number}); }
};

// The avatar's weapons in a battle. The weapon in its hands is marked. A fourth slot shows the weapon of the key Q.
class FastWeaponPanel : public FastInventarPanel {
    COMPONENT(FastWeaponPanel, FastInventarPanel)

public:
    static constexpr int placeOfQ = 6;

protected:
    List<FastInventar>& fastInventar() override;
    int placeOf(size_t slot) const override { return slot == 3 ? placeOfQ : FastInventarPanel::placeOf(slot); }
    void Invalidate() override;
};

// The avatar's usable items in a battle, with their numbers. Items that can't be used now are pale; empty slots are hidden.
class FastItemPanel : public FastInventarPanel {
    COMPONENT(FastItemPanel, FastInventarPanel)

protected:
    void Invalidate() override;
};

}
