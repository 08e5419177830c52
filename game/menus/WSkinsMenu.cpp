#include "game/menus/WSkinsMenu.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/cases.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"
#include "game/ui/pictures.h"

namespace tess {

namespace {

bool isOwned(int skin) { return skin < 0 || Tess::GPS->weaponsSkin[static_cast<size_t>(skin)] > 0; }
int priceOf(int skin) { return skin < 0 ? 0 : Tess::GPS->weaponsSkinPrice1[static_cast<size_t>(skin)]; }

std::string stateOf(int skin) {
    if (isOwned(skin)) return Localize::T("ui_bought");
    return priceOf(skin) > 0 ? inThousands(priceOf(skin)) : Localize::T("Only from cases");
}

}

// Paint

void WSkinItem::describe(Describe<WSkinItem>& item) { item.field("skinId", &WSkinItem::skinId); }

void WSkinItem::Invalidate() {
    const FastInventar skin(InventarType::weaponSkin, skinId), weapon(InventarType::weapons, weaponId);
    const bool isOwn = skinId < 0;
    show(isOwn ? Localize::T("As it was made") : nameOf(skin), pictureOf(isOwn ? weapon : skin), stateOf(skinId),
         !isOwned(skinId) && priceOf(skinId) > 0);
}

void WSkinItem::click() { object().getInParents<WSkinsMenu>()->onSelectWeapon(*this); }

// Page

void WSkinsMenu::describe(Describe<WSkinsMenu>& menu) {
    menu.field("container", &WSkinsMenu::container)
        .field("itemTemplate", &WSkinsMenu::itemTemplate)
        .field("title", &WSkinsMenu::title)
        .field("state", &WSkinsMenu::state)
        .field("buyBtn", &WSkinsMenu::buyBtn)
        .field("findBtn", &WSkinsMenu::findBtn)
        .field("useBtn", &WSkinsMenu::useBtn)
        .method("onFindClick", &WSkinsMenu::onFindClick)
        .method("onBuyClick", &WSkinsMenu::onBuyClick)
        .method("WeaponsUpdate", &WSkinsMenu::WeaponsUpdate);
}

void WSkinsMenu::enabled() {
    if (!Tess::GPS || !Tess::IS) return;
    room_ = WeaponsRoom::openFor(object());
    if (!room_ || room_->weaponId() < 0) return;
    weapon_ = room_->weaponId();
    for (const Ref<WSkinItem>& item : items) world().destroy(item->object());
    items.clear();
    for (int skin : WeaponSkins::select(weapon_, false)) makeItem(skin < 0 ? WSkinItem::ownLook : skin);
    SelectItems();
}

void WSkinsMenu::disabled() {
    const bool wears = selecteditem && isOwned(selecteditem->skinId);
    if (room_) room_->close();
    if (wears && Tess::SS && Tess::GPS) Tess::SS->UseWeaponSkin(weapon_, selecteditem->skinId);
    selecteditem = {};
}

void WSkinsMenu::makeItem(int skin) {
    Ref<WSkinItem> item = copy(itemTemplate, container->object()).get<WSkinItem>();
    item->weaponId = weapon_;
    item->skinId = skin;
    const Name picture = pictureOf({InventarType::weaponSkin, skin});
    item->object().setName(picture.empty() ? "own_look" : picture.text());
    item->Invalidate();
    items.push_back(item);
}

void WSkinsMenu::SelectItems() {
    Ref<WSkinItem> worn = items[0];
    for (const Ref<WSkinItem>& item : items) {
        if (item->skinId == room_->skinId()) worn = item;
    }
    onSelectWeapon(worn);
}

void WSkinsMenu::WeaponsUpdate() {
    for (const Ref<WSkinItem>& item : items) item->Invalidate();
    onSelectWeapon(selecteditem);
}

void WSkinsMenu::onSelectWeapon(const Ref<WSkinItem>& item) {
    if (selecteditem && selecteditem != item) selecteditem->setSelected(false);
    selecteditem = item;
    if (!item) return;
    item->setSelected(true);
    const int skin = item->skinId;
    room_->ChangeSkin(skin);
    title->setText(item->title->text());
    state->setText(!isOwned(skin) && priceOf(skin) > 0 ? "" : stateOf(skin));
    buyBtn->setGold(true);
    buyBtn->asksFor(wishFor("paint", skin));
    buyBtn->setValue(priceOf(skin));
    buyBtn->object().setActive(!isOwned(skin) && priceOf(skin) > 0);
    findBtn->object().setActive(!isOwned(skin) && priceOf(skin) == 0 && hasCases());
    useBtn->object().setActive(isOwned(skin));
}

void WSkinsMenu::onFindClick() { showCaseOf({InventarType::weaponSkin, selecteditem->skinId}); }

void WSkinsMenu::onBuyClick() {
    const int skin = selecteditem->skinId;
    if (!Tes2Menu::CanPay(priceOf(skin))) return;
    Tess::SS->BuyWeaponSkin(weapon_, skin);
}

}
