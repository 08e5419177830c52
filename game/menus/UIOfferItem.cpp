#include "game/menus/UIOfferItem.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/menus/HomeMenu.h"
#include "game/ui/ItemDescIcon.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

void UIOfferItem::describe(Describe<UIOfferItem>& tile) {
    tile.field("label", &UIOfferItem::label).method("OnClick", &UIOfferItem::OnClick);
}

void UIOfferItem::update() {
    constexpr int twoDays = 172800;
    if (!offer || offer->expireSeconds >= twoDays) return;
    const int left = std::max(static_cast<int>(offer->expire.secondsSince(DateTime::utcNow())), 0);
    label->setText(formatText("{0:00}:{1:00}:{2:00}", left / 3600, left / 60 % 60, left % 60));
}

void UIOfferItem::OnClick() { HomeMenu::homeMenu->ShowOffer(offer); }

void OfferDialog::describe(Describe<OfferDialog>&) {}

void OfferDialogDiscount::describe(Describe<OfferDialogDiscount>& dialog) {
    dialog.field("cont", &OfferDialogDiscount::cont)
        .field("itemTemplate", &OfferDialogDiscount::itemTemplate)
        .method("OnButton", &OfferDialogDiscount::OnButton);
}

void OfferDialogDiscount::OfferInit() {
    const auto* discount = dynamic_cast<const OfferDiscount*>(offer.get());
    if (!discount) return;
    isWeapon_ = false;
    for (const Ref<Object>& shown : cont->items()) world().destroy(*shown);
    for (const FastInventar& thing : discount->list) {
        isWeapon_ |= thing.is(InventarType::weapons);
        Ref<ItemDescIcon> icon = copy(itemTemplate, cont->object()).get<ItemDescIcon>();
        icon->setFi(thing);
        icon->setCountText(std::to_string(OfferBox::price(thing)));
    }
}

void OfferDialogDiscount::OnButton() {
    object().setActive(false);
    Tes2Menu::instance()->OpenTab(isWeapon_ ? "Arsenal_menu" : "items_menu");
}

}
