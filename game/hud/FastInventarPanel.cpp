/*
 * Shows the quick slots of the inventory and lets the player fill or use them. A SlotItem draws
 * one place and reports its click through onClick; the panel finds the slot in SlotItem::current
 * and decides what the click means. Outside a battle a chosen thing waits in currentItem until a
 * suitable slot is clicked, and put() then stores and saves it. FastWeaponPanel and FastItemPanel
 * draw the same slots from the state of the player's avatar.
 */
#include "game/hud/FastInventarPanel.h"

#include "engine/base/format.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Tooltip.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"
#include "game/ui/pictures.h"

#include <algorithm>
#include <array>

namespace tess {

namespace {

Ref<PlayerScript> ownAvatar() { return Tess::BCS ? Tess::BCS->ps : nullptr; }

}

// Slots

void SlotItem::describe(Describe<SlotItem>& slot) {
    slot.field("id", &SlotItem::id)
        .field("cnt", &SlotItem::cnt)
        .field("name", &SlotItem::name)
        .field("tx", &SlotItem::tx)
        .field("index", &SlotItem::index)
        .field("kind", &SlotItem::kind)
        .field("itemname", &SlotItem::itemname)
        .method("SelectSlot", &SlotItem::SelectSlot)
        .method("OnClick", &SlotItem::click)
        .method("OnTooltip", &SlotItem::hint);
}

// While the handlers run, current points to this slot; onSlotClick() depends on it.
void SlotItem::click() { runAsCurrent(current, *this, onClick); }

void SlotItem::setInvItem(const FastInventar& item) {
    // The panels refresh their slots in every update(), so an unchanged thing must not cost a new
    // picture and layout.
    if (item == _invItem) return;
    _invItem = item;
    itemname = nameOf(item);
    name->setText(itemname);
    tx->setSprite(pictureOf(item));
    constexpr float edges = 6;
    // The size has to start from the picture's own, or the scale of the former picture would
    // remain. In a slot 70 wide there is room for 64, so a picture of 128 by 64 is shown as 64 by
    // 32; smaller ones aren't enlarged.
    tx->takeNativeSize();
    if (const float room = get<Widget>()->width() - edges; tx->width() > room)
        tx->setSize(tx->size() * (room / tx->width()));
    // The count of items is written by setCount(), so it is left alone here.
    if (!item.is(InventarType::items)) cnt->setText("");
}

void SlotItem::setPlace(int number) {
    place = number;
    id->setText(number == FastWeaponPanel::placeOfQ ? "Q" : std::to_string(number + 1));
}

void SlotItem::showPlace() {
    const auto number = static_cast<size_t>(place);
    const List<FastInventar>& own = Tess::IS->fastInventar;
    if (number >= own.size()) return setInvItem(FastInventar::NONE);
    // An empty weapon place shows the weapon that the character is lent for battle, at half
    // strength. The player's own list isn't changed by this.
    const bool isLent = own[number].Type < 0 && number < InventoryScript::weaponSlots && Tess::GPS;
    setInvItem(isLent ? Tess::IS->weaponsForBattle(*Tess::GPS, Tess::GPS->shownCharacter())[number] : own[number]);
    isLent_ = isLent;
    tx->setAlpha(isLent ? 0.5f : 1);
    // Read again at each refresh, because the count can change while the thing in the slot stays
    // the same.
    if (_invItem.is(InventarType::items) && Tess::GPS) setCount(Tess::GPS->inventarItems[static_cast<size_t>(_invItem.Num)]);
}

void SlotItem::setCount(int count) { cnt->setText(std::to_string(count)); }

void SlotItem::SelectSlot() {
    const Ref<Tes2Menu> menu = Tes2Menu::instance();
    const bool isForRent = kind == SlotKind::SPEC;    // the showcase has no rented things
    // Opens the page where a thing for this slot can be chosen. Without a menu or a page there is
    // nothing to tell, so the method ends.
    Ref<Object> page = menu ? menu->OpenTab(isForRent ? "equip_menu" : "items3d_menu") : nullptr;
    if (!page) return;
    // The page must learn which place it fills, for rented things too; the message after it
    // concerns the showcase alone.
    page->send("EditPlace", place);
    if (isForRent) return;
    page->sendTo("HideButtons",
                 std::array<Value, 3>{static_cast<int>(kind), this->page(), _invItem.Type < 0 ? -1 : _invItem.Num});
}

// The page of the showcase that lists the slot's thing.
int SlotItem::page() const {
    const auto number = static_cast<size_t>(_invItem.Num);
    // Pages of weapons come after the item pages, so a weapon's own page number is shifted by
    // itemPages. An empty slot falls back to its index.
    if (_invItem.is(InventarType::weapons)) return itemPages + Tess::IS->weaponParams[number]->page;
    return _invItem.is(InventarType::items) ? Tess::IS->itemDesc[number]->page : index;
}

void SlotItem::mark(bool on) {
    if (Ref<Toggle> toggle = get<Toggle>()) toggle->setValue(on);
}

bool SlotItem::accepts(const FastInventar& item) const {
    // An empty thing fits nowhere, and its number must not reach the tables below.
    if (item.Type < 0) return false;
    if (kind == SlotKind::ITEM) return item.is(InventarType::items);
    if (kind == SlotKind::SPEC) return item.is(InventarType::spec);
    // Slots of the remaining kinds take anything.
    if (kind != SlotKind::MELEE && kind != SlotKind::GUN) return true;
    if (!item.is(InventarType::weapons)) return false;
    bool isMelee = Tess::IS->weaponParams[static_cast<size_t>(item.Num)]->weaponGroup == WeaponGroup::melee;
    // A melee slot wants a melee weapon and a gun slot any other weapon, so the two answers have
    // to agree.
    return isMelee == (kind == SlotKind::MELEE);
}

void SlotItem::hint(bool on) {
    if (!on || itemname.empty()) return Tooltip::hide();
    Tooltip::show(isLent_ ? formatText(Localize::T("{0}, lent to you"), itemname) : itemname);
}

// Panel

void FastInventarPanel::describe(Describe<FastInventarPanel>& panel) {
    panel.field("arrows", &FastInventarPanel::arrows)
        .field("editable", &FastInventarPanel::editable)
        .field("slotOffset", &FastInventarPanel::slotOffset)
        .field("slots", &FastInventarPanel::slots)
        .field("currentItem", &FastInventarPanel::currentItem)
        .method("SelectSlot", &FastInventarPanel::choose)
        .method("stop", &FastInventarPanel::stop)
        .method("onSlotClick", &FastInventarPanel::onSlotClick);
}

void FastInventarPanel::enabled() {
    if (arrows) arrows->setActive(false);
}

void FastInventarPanel::start() {
    currentItem = FastInventar::NONE;
    // Slots that were assigned beforehand are kept. Otherwise they are collected in the order of
    // the children, which then decides their places.
    if (slots.empty()) {
        for (Object* child : object().children()) {
            if (Ref<SlotItem> slot = child->get<SlotItem>()) slots.push_back(slot);
        }
    }
    // The places must be set before the first refresh, because showPlace() reads them.
    NameSlots();
    Invalidate();
}

void FastInventarPanel::update() {
    Invalidate();
    if (currentItem.Type < 0) return;
    // While a thing waits for its place, the slots that would take it are marked. This follows the
    // refresh, so it overrides marks that were set there.
    for (const Ref<SlotItem>& slot : slots) slot->mark(slot->accepts(currentItem));
}

List<FastInventar>& FastInventarPanel::fastInventar() { return Tess::IS->fastInventar; }

void FastInventarPanel::NameSlots() {
    for (size_t i = 0; i < slots.size(); ++i) {
        // The text must match the name under which describe() registers the method.
        slots[i]->onClick = Delegate(*this, "onSlotClick");
        slots[i]->setPlace(placeOf(i));
    }
}

void FastInventarPanel::Invalidate() {
    if (!Tess::IS) return;
    for (const Ref<SlotItem>& slot : slots) slot->showPlace();
}

void FastInventarPanel::SelectSlot(const FastInventar& item) {
    // The thing now waits here until a slot is clicked or stop() is called.
    currentItem = item;
    if (arrows) arrows->setActive(true);
}

void FastInventarPanel::stop() {
    currentItem = FastInventar::NONE;
    for (const Ref<SlotItem>& slot : slots) slot->mark(false);
    if (arrows) arrows->setActive(false);
}

void FastInventarPanel::onSlotClick() {
    const auto clicked = std::find(slots.begin(), slots.end(), SlotItem::current);
    if (!Tess::IS || clicked == slots.end()) return;
    const int number = placeOf(clicked - slots.begin());
    const bool isWaiting = currentItem.Type >= 0;
    // A slot of the wrong kind ignores the click, and the thing goes on waiting.
    if (isWaiting && !(*clicked)->accepts(currentItem)) return;
    // In an editable panel with nothing waiting, currentItem is NONE, so the click clears the
    // place.
    if (isWaiting || editable) return put(currentItem, number);
    // With an avatar in battle the click uses the place; in the menus it opens the page for
    // choosing a thing.
    if (ownAvatar())
        ownAvatar()->ChoseFastInventar(number);
    else
        (*clicked)->SelectSlot();
}

// Without a thing, the place is emptied.
void FastInventarPanel::put(FastInventar item, int place) {
    List<FastInventar>& items = fastInventar();
    // Done before the thing is written, so that it can't be taken for a duplicate of itself.
    if (item.Type >= 0) QuickInventory::checkDublicate(items, item);
    items[static_cast<size_t>(place)] = item;
    // Ends the waiting, so the next click doesn't place the same thing again.
    stop();
    Invalidate();
    if (Tess::SS) Tess::SS->SaveFastInventory(items);
}

// Battle

void FastWeaponPanel::describe(Describe<FastWeaponPanel>&) {}

List<FastInventar>& FastWeaponPanel::fastInventar() {
    Ref<PlayerScript> avatar = ownAvatar();
    // In battle the avatar has its own list, which can differ from the stored one used in the
    // menus.
    return avatar ? avatar->fastInventar() : FastInventarPanel::fastInventar();
}

void FastWeaponPanel::Invalidate() {
    Ref<PlayerScript> avatar = ownAvatar();
    if (!Tess::IS || !avatar) return;
    const List<FastInventar>& items = fastInventar();
    for (size_t i = 0; i < slots.size(); ++i) {
        const size_t place = static_cast<size_t>(placeOf(i));
        // The list may be shorter than the row of slots; places beyond its end count as empty.
        const bool isWeapon = place < items.size() && items[place].is(InventarType::weapons);
        slots[i]->setInvItem(isWeapon ? items[place] : FastInventar::NONE);
        slots[i]->mark(isWeapon && items[place].Num == avatar->currentWeapon);
        // A zombie sees no weapon slots at all. The Q place disappears while it has no weapon,
        // whereas the other places stay visible when empty.
        slots[i]->object().setActive(!avatar->isZombie() && (isWeapon || placeOf(i) != placeOfQ));
    }
}

void FastItemPanel::describe(Describe<FastItemPanel>&) {}

void FastItemPanel::Invalidate() {
    const Ref<PlayerScript> avatar = ownAvatar();
    if (!avatar) return;
    // Comes first, because it fills the slots and writes the stored counts and the normal alpha,
    // which the lines below replace with the avatar's.
    FastInventarPanel::Invalidate();
    for (const Ref<SlotItem>& slot : slots) {
        const FastInventar& item = slot->invItem();
        slot->object().setActive(item.is(InventarType::items) || item.is(InventarType::spec));
        if (item.is(InventarType::items)) slot->setCount(avatar->itemCnt(item.Num));
        // A thing that can't be used now stays visible but faint.
        slot->tx->setAlpha(avatar->canUse(item) ? 1 : 0.2f);
        slot->mark(false);    // a tap uses the item, and doesn't take it in hand
    }
}

}
