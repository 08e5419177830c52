#include "game/menus/PackDialog.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/HomeMenu.h"
#include "game/platform/IPlatform.h"
#include "game/progress/PackBox.h"
#include "game/ui/ItemDescIcon.h"
#include "game/ui/ModalChild.h"
#include "game/ui/pictures.h"

namespace tess {

namespace {

int starterOnOrder = 0;    // the id of a pack

std::string countOf(const PackInfo& pack, size_t i) {
    const FastInventar& thing = pack.items[i];
    const bool isForGood = thing.is(InventarType::weapons) || thing.is(InventarType::weaponSkin);
    return isForGood ? Localize::is_unlimit : "x" + std::to_string(pack.cnt[i]);
}

}

void PackDialog::describe(Describe<PackDialog>& dialog) {
    dialog.field("cont", &PackDialog::cont)
        .field("itemTemplate", &PackDialog::itemTemplate)
        .field("price", &PackDialog::price)
        .method("OnButton", &PackDialog::OnButton);
}

void PackDialog::PackInit() {
    if (!Tess::SN || info.items.empty()) return;
    for (const Ref<Object>& shown : cont->items()) world().destroy(*shown);
    for (size_t i = 0; i < info.items.size(); ++i) {
        Ref<ItemDescIcon> icon = copy(itemTemplate, cont->object()).get<ItemDescIcon>();
        icon->setFi(info.items[i]);
        icon->setCountText(countOf(info, i));
    }
    price->setText(formatText(Localize::ui_buy_for, Tess::SN->MoneyNameForPack(info).value_or("?")));
}

void PackDialog::OnButton() {
    if (info.type == PackInfo::starter) starterOnOrder = info.id;
    get<ModalChild>()->CloseOk();
    Tess::SN->BuyPack(info);
}

// The tile

void UIPackItem::describe(Describe<UIPackItem>& tile) {
    tile.field("sprite", &UIPackItem::sprite)
        .field("title", &UIPackItem::title)
        .field("label", &UIPackItem::label)
        .method("OnClick", &UIPackItem::OnClick)
        .method("Validate", &UIPackItem::Validate);
}

void UIPackItem::start() {
    if (info.items.empty()) return;
    sprite->setSprite(coloredPictureOf(info.items[0]));
    title->setText(Localize::T(info.type == PackInfo::starter ? "Starter pack" : "Weapon pack"));
    label->setText(nameOf(info.items[0]));
}

void UIPackItem::update() {
    if (info.type != PackInfo::starter) return;
    const auto left = static_cast<int>(PackBox::starterBegin().plusHours(24).secondsSince(DateTime::localNow()));
    if (left > 0) label->setText(formatText("{0:00}:{1:00}:{2:00}", left / 3600, left / 60 % 60, left % 60));
}

void UIPackItem::OnClick() { HomeMenu::homeMenu->ShowPack(info); }

void UIPackItem::Validate() {
    if (starterOnOrder != 0 && starterOnOrder == info.id) {
        PackBox::noteStarterBought(info);
        starterOnOrder = 0;
    }
    object().setActive(PackBox::isWorthBuying(info));
}

}
