#include "game/menus/NewShopMenu.h"

#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"
#include "game/progress/PackBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

namespace tess {

void ChestItem::describe(Describe<ChestItem>&) {}

void ChestItem::OnBuyClick() { Tess::SN->BuyPack(PackBox::FindPackOfItem(fi)); }

void NewShopMenu::describe(Describe<NewShopMenu>& shop) {
    shop.field("container", &NewShopMenu::container).field("chestTemplate", &NewShopMenu::chestTemplate);
}

void NewShopMenu::enabled() {
    if (!Tess::GPS || !Tess::IS) return;
    for (const Ref<ChestItem>& chest : chestItems) chest->Invalidate();    // prices may have come meanwhile
    if (!chestItems.empty()) return;
    for (const Asset<ItemDescObj>& item : Tess::IS->itemDesc) {
        const FastInventar thing(InventarType::items, item->id);
        if (PackBox::FindPackOfItem(thing).id == 0) continue;
        Ref<ChestItem> chest = copy(chestTemplate, container->object()).get<ChestItem>();
        chest->object().setName(item->name());
        chest->fi = thing;
        chestItems.push_back(chest);
    }
}

}
