#include "game/menus/ShopMenu.h"

#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/cases.h"
#include "game/menus/itemDialogs.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"

#include <algorithm>

namespace tess {

void ShopMenu::describe(Describe<ShopMenu>& shop) {
    shop.field("container", &ShopMenu::container)
        .field("filters", &ShopMenu::filters)
        .field("itemTemplate", &ShopMenu::itemTemplate)
        .method("onFilter", &ShopMenu::onFilter);
}

void ShopMenu::init() {
    if (std::exchange(isReady_, true)) return;
    for (size_t i = 0; i < filters.size(); ++i) {
        InitFilter(filters[i], static_cast<int>(i));
        filters[i]->onChange.addOnce({*this, "onFilter"});
    }
}

void ShopMenu::enabled() {
    if (Tess::GPS && Tess::IS) init();
}

void ShopMenu::start() {
    if (!Tess::GPS || !Tess::IS || inventoryPageType >= 0) return;
    init();
    const auto first = std::ranges::find_if(filters, [](const Ref<Toggle>& filter) { return filter->object().isActive(); });
    if (first != filters.end()) (*first)->setValue(true);
}

void ShopMenu::onFilter() {
    if (Toggle::current && Toggle::current->value()) SelectItemsForMenu(Toggle::current);
}

void ShopMenu::onSelectItem(const Ref<SpecItem>& item) {
    if (selected_) selected_->setValue(false);
    selected_ = item;
    if (item) item->setValue(true);
}

// Shop for items

void SpecMenu::describe(Describe<SpecMenu>& shop) {
    shop.field("specificInfo", &SpecMenu::specificInfo).field("pageTypes", &SpecMenu::pageTypes);
}

void SpecMenu::InitFilter(const Ref<Toggle>& filter, int index) {
    if (Ref<Label> label = filter->object().getBelow<Label>())
        label->setText(Localize::ItemsTypes[static_cast<size_t>(index)]);
}

void SpecMenu::OpenPage(InventarType kind) {
    const auto page = std::ranges::find(pageTypes, kind);
    if (page != pageTypes.end()) filters[static_cast<size_t>(page - pageTypes.begin())]->setValue(true);
}

void SpecMenu::SelectItemsForMenu(const Ref<Toggle>& filter) {
    const auto found = std::ranges::find(filters, filter);
    if (!filter || found == filters.end()) return;
    inventoryPageType = static_cast<int>(found - filters.begin());
    for (size_t i = 0; i < specificInfo.size(); ++i) {
        if (specificInfo[i]) specificInfo[i]->setActive(static_cast<int>(i) == inventoryPageType);
    }
    for (Object* tile : container->object().children()) world().destroy(*tile);
    const InventarType kind = pageTypes[static_cast<size_t>(inventoryPageType)];
    const bool isRent = kind == InventarType::spec;
    for (const Asset<ItemDescObj>& item : isRent ? Tess::IS->specItemDesc : Tess::IS->itemDesc) {
        const bool isOwned = !isRent && Tess::GPS->inventarItems[static_cast<size_t>(item->id)] != 0;
        if (item->page != inventoryPageType || (item->Hidden && !isOwned)) continue;
        Ref<SpecItem> tile = copy(itemTemplate, container->object()).get<SpecItem>();
        tile->object().setName(item->name());
        tile->fi = {kind, item->id};
    }
    container->Reposition();
}

bool SpecMenu::isCase(const FastInventar& thing) const {
    return thing.is(InventarType::items) &&
           Tess::IS->itemDesc[static_cast<size_t>(thing.Num)]->itemType == ShopItemType::cases;
}

void SpecMenu::onSelectTess(int number) {
    const FastInventar item(InventarType::items, number);
    if (inventoryPageType >= 2 && pageTypes[static_cast<size_t>(inventoryPageType)] == InventarType::items && isCase(item))
        showCaseOf(item);
}

void SpecMenu::onBuyTess(const FastInventar& thing) {
    if (isCase(thing) && hasCases()) return showCaseOf(thing);
    if (Tess::IS->needUnlock(thing)) return Tes2UI::MessageBox(Localize::T("Unlock the thing before it first"));
    if (!Tess::IS->canBuy(thing)) return UnlockDialog::open(thing);
    if (thing.is(InventarType::items)) return BuyItemDialog::open(thing.Num);
    RentItemDialog::open(thing.Num);
}

}
