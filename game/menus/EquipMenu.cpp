#include "game/menus/EquipMenu.h"

#include "engine/scene/World.h"
#include "engine/ui/ScrollView.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/hud/FastInventarPanel.h"
#include "game/menus/MainMenu.h"
#include "game/menus/ShopMenu.h"
#include "game/menus/WeaponItem.h"
#include "game/menus/menuFigures.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/ui/pictures.h"

#include <algorithm>

namespace tess {

namespace {

std::string stateOf(const FastInventar& thing) {
    const bool isOwnWeapon = thing.is(InventarType::weapons) && Tess::GPS->hasWeapon(thing.Num);
    return isOwnWeapon ? weaponState(thing.Num) : aboutOf(thing);
}

}

void EquipMenu::describe(Describe<EquipMenu>& menu) {
    menu.field("filters", &EquipMenu::filters)
        .field("slotType", &EquipMenu::slotType)
        .field("title", &EquipMenu::title)
        .field("about", &EquipMenu::about)
        .field("hint", &EquipMenu::hint)
        .field("takeOutBtn", &EquipMenu::takeOutBtn)
        .method("onFilter", &EquipMenu::onFilter)
        .method("EditPlace", &EquipMenu::EditPlace)
        .method("onTakeOutClick", &EquipMenu::onTakeOutClick)
        .method("onMoreClick", &EquipMenu::onMoreClick)
        .method("WeaponsUpdate", &EquipMenu::ItemsUpdate)
        .method("ItemsCubesUpdate", &EquipMenu::ItemsUpdate);
}

Ref<MainMenu> EquipMenu::menu() { return Tes2Menu::instance().as<MainMenu>(); }
const SlotItem& EquipMenu::slot() const { return *filters[static_cast<size_t>(place_)]->get<SlotItem>(); }

void EquipMenu::enabled() {
    if (!Tess::GPS || !Tess::IS) return;
    get<FigureStage>()->turnTo(FigureStage::firstYaw);
    for (size_t i = 0; i < filters.size(); ++i) filters[i]->get<SlotItem>()->setPlace(static_cast<int>(i));
    filters[static_cast<size_t>(place_)]->setValue(true);
    ItemsUpdate();
}

void EquipMenu::update() { get<FigureStage>()->show(Tess::GPS->appearance[Tess::GPS->shownCharacter()]); }

void EquipMenu::onFilter() {
    const auto pressed = std::ranges::find(filters, Toggle::current);
    if (pressed == filters.end() || !(*pressed)->value()) return;
    place_ = static_cast<int>(pressed - filters.begin());
    ItemsUpdate();
    container->get<ScrollView>()->reset();
}

void EquipMenu::EditPlace(int place) { filters[static_cast<size_t>(place)]->setValue(true); }

List<FastInventar> EquipMenu::owned(InventarType kind) const {
    const GameParamsScript& profile = *Tess::GPS;
    List<FastInventar> things;
    auto add = [&](const auto& catalogue, auto isOwned) {
        for (const auto& record : catalogue) {
            if (isOwned(record->id)) things.push_back({kind, record->id});
        }
    };
    if (kind == InventarType::weapons) add(Tess::IS->weaponParams, [&](int weapon) { return profile.hasWeapon(weapon); });
    if (kind == InventarType::spec) add(Tess::IS->specItemDesc, [&](int item) { return profile.hasSpecial(item); });
    if (kind == InventarType::items)
        add(Tess::IS->itemDesc, [&](int item) {
            return profile.inventarItems[static_cast<size_t>(item)] > 0 && Tess::IS->isForBattles({kind, item});
        });
    return things;
}

void EquipMenu::ItemsUpdate() {
    if (!Tess::GPS || !Tess::IS) return;
    for (const Ref<Toggle>& place : filters) place->get<SlotItem>()->showPlace();
    for (const Ref<EquipItem>& item : items) {
        item->object().setActive(false);
        destroy(item->object());
    }
    items.clear();
    const List<FastInventar>& carried = Tess::IS->fastInventar;
    for (const FastInventar& thing : owned(slotType[static_cast<size_t>(place_)])) {
        if (!slot().accepts(thing) || std::ranges::find(carried, thing) != carried.end()) continue;
        add(thing);
        items.back()->isSet->setActive(false);
        items.back()->Invalidate();
    }
    const FastInventar& there = slot().invItem();
    title->setText(there.Type < 0 ? Localize::T("Free place") : nameOf(there));
    about->setText(stateOf(there));
    hint->setActive(items.empty());
    takeOutBtn->object().setActive(carried[static_cast<size_t>(place_)].Type >= 0);
}

void EquipMenu::onItemSelect(const Ref<EquipItem>& item) {
    put(item->fi(), place_);
    ItemsUpdate();
}

void EquipMenu::onTakeOutClick() {
    put(FastInventar::NONE, place_);
    ItemsUpdate();
}

// Opens the shop page with the things for this place.
void EquipMenu::onMoreClick() {
    const InventarType kind = slotType[static_cast<size_t>(place_)];
    if (kind == InventarType::weapons)
        menu()->OpenTab("Arsenal_menu");
    else if (Ref<SpecMenu> shop = menu()->OpenTab<SpecMenu>("items_menu"))
        shop->OpenPage(kind);
}

}
