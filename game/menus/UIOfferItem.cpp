#include "game/menus/UIOfferItem.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/HomeMenu.h"
#include "game/menus/itemDialogs.h"
#include "game/platform/IPlatform.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/ui/ItemDescIcon.h"
#include "game/ui/SecondsTimer.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

namespace {

struct TileLook {
    const char *icon, *title;
};
constexpr TileLook looks[] = {
    {"star", "Special offer"}, {"coin", "Costs less"}, {"coins", "More coins"}, {"crown", "Battles pay twice"}};

}

void UIOfferItem::describe(Describe<UIOfferItem>& tile) {
    tile.field("sprite", &UIOfferItem::sprite)
        .field("title", &UIOfferItem::title)
        .field("label", &UIOfferItem::label)
        .method("OnClick", &UIOfferItem::OnClick);
}

void UIOfferItem::start() {
    if (!offer) return;
    const TileLook& look = looks[offer->type];
    sprite->setSprite(look.icon);
    title->setText(Localize::T(look.title));
}

void UIOfferItem::update() {
    constexpr int twoDays = 172800;
    if (offer && offer->expireSeconds < twoDays) label->setText(countdown(offer->expire.secondsSince(DateTime::utcNow())));
}

void UIOfferItem::OnClick() { HomeMenu::homeMenu->ShowOffer(offer); }

void OfferDialog::describe(Describe<OfferDialog>& dialog) { dialog.method("onBank", &OfferDialog::onBank); }

void OfferDialog::onBank() { Tes2Menu::ShowBank(); }

void OfferDialogBank::describe(Describe<OfferDialogBank>& dialog) {
    dialog.field("snValue", &OfferDialogBank::snValue)
        .field("goldValue", &OfferDialogBank::goldValue)
        .field("picture", &OfferDialogBank::picture);
}

void OfferDialogBank::OfferInit() {
    if (OfferBox::bank.empty()) return;
    constexpr size_t credited = 3;
    const int package = OfferBox::bank.begin()->first;
    picture->setSprite("coins_" + std::to_string(package + 1));
    snValue->setText(Tess::SN->MoneyValueStr(package));
    goldValue->setText(inThousands(static_cast<int>(Tess::GPS->exchangeSpec[static_cast<size_t>(package)][credited])));
}

void OfferDialogDiscount::describe(Describe<OfferDialogDiscount>& dialog) {
    dialog.field("cont", &OfferDialogDiscount::cont)
        .field("itemTemplate", &OfferDialogDiscount::itemTemplate)
        .method("OnThing", &OfferDialogDiscount::OnThing)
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
        const float factor = (thing.is(InventarType::weapons) ? OfferBox::weapons : OfferBox::items)[thing.Num];
        icon->setCountText(std::to_string(OfferBox::price(thing)) + "  -" +
                           std::to_string(100 - roundedToInt(100 * factor)) + "%");
    }
}

// Opens the shop dialog for the pressed thing.
void OfferDialogDiscount::OnThing() {
    const FastInventar thing = Button::current->get<ItemDescIcon>()->fi();
    if (thing.is(InventarType::items)) return BuyItemDialog::open(thing.Num);
    Tess::GPS->hasWeapon(thing.Num) ? OnButton() : WeaponDialog::offer(thing.Num);
}

void OfferDialogDiscount::OnButton() {
    object().setActive(false);
    Tes2Menu::instance()->OpenTab(isWeapon_ ? "Arsenal_menu" : "items_menu");
}

}
