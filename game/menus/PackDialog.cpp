#include "game/menus/PackDialog.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/HomeMenu.h"
#include "game/platform/IPlatform.h"
#include "game/progress/CaseBox.h"
#include "game/progress/PackBox.h"
#include "game/ui/ItemDescIcon.h"
#include "game/ui/ModalChild.h"
#include "game/ui/SecondsTimer.h"
#include "game/ui/pictures.h"

namespace tess {

namespace {

std::string countOf(const PackInfo& pack, size_t i) {
    const FastInventar& thing = pack.items[i];
    if (thing.is(InventarType::character) || thing.is(InventarType::characterSkin)) return nameOf(thing);
    const bool isCounted = thing.is(InventarType::items) || thing.is(InventarType::money);
    return isCounted ? "x" + std::to_string(pack.cnt[i]) : Localize::is_unlimit;
}

}

void PackView::describe(Describe<PackView>& pack) {
    pack.field("cont", &PackView::cont)
        .field("itemTemplate", &PackView::itemTemplate)
        .field("onlyTemplate", &PackView::onlyTemplate)
        .field("price", &PackView::price)
        .method("OnButton", &PackView::OnButton);
}

void PackView::PackInit() {
    if (!Tess::SN || info.items.empty()) return;
    for (const Ref<Object>& shown : cont->items()) world().destroy(*shown);
    const bool isOnly = info.items.size() == 1 && onlyTemplate;
    for (size_t i = 0; i < info.items.size(); ++i) {
        Ref<ItemDescIcon> icon = copy(isOnly ? onlyTemplate : itemTemplate, cont->object()).get<ItemDescIcon>();
        icon->setFi(info.items[i]);
        icon->setCountText(countOf(info, i));
    }
    price->setText(formatText(Localize::ui_buy_for, Tess::SN->MoneyNameForPack(info).value_or("?")));
}

void PackView::OnButton() {
    if (Ref<ModalChild> dialog = object().getInParents<ModalChild>()) dialog->CloseOk();
    Tess::SN->BuyPack(info);
}

std::string PackView::titleOf(const PackInfo& pack) {
    if (pack.type == PackInfo::starter) return Localize::T("Starter pack");
    const FastInventar& thing = pack.items[0];
    if (thing.is(InventarType::character)) return Localize::T("A new character");
    if (!thing.is(InventarType::characterSkin)) return Localize::T("Weapon pack");
    return formatText(Localize::T("A look for {0}"), nameOf({InventarType::character, PackBox::wearerOf(thing.Num)}));
}

void PackDialog::describe(Describe<PackDialog>& dialog) {
    dialog.field("title", &PackDialog::title).field("about", &PackDialog::about);
}

void PackDialog::PackInit() {
    PackView::PackInit();
    if (info.items.empty()) return;
    title->setText(titleOf(info));
    about->setText(info.items.size() == 1 ? aboutOf(info.items[0]) : "");
}

// Tile

void UIPackItem::describe(Describe<UIPackItem>& tile) {
    tile.field("sprite", &UIPackItem::sprite)
        .field("title", &UIPackItem::title)
        .field("label", &UIPackItem::label)
        .method("OnClick", &UIPackItem::OnClick)
        .method("Validate", &UIPackItem::Validate);
}

void UIPackItem::start() {
    if (info.items.empty()) return;
    sprite->setSprite(picture());
    title->setText(PackView::titleOf(info));
    label->setText(nameOf(info.items[0]));
}

// A pack can name its picture, or a thing by its code. As in cases, "k" is a skin and "c" a piece of clothing.
Name UIPackItem::picture() const {
    const std::string& icon = info.icon;
    if (!icon.empty() && sprite->hasSprite(icon)) return icon;
    const bool isCode = icon.size() > 1 && icon.find_first_not_of("0123456789", 1) == icon.npos;
    const CatalogueRecord* thing = isCode ? CaseBox::record(FastInventar::Parse(icon)) : nullptr;
    return thing ? Name(thing->name()) : coloredPictureOf(info.items[0]);
}

void UIPackItem::update() {
    if (info.type != PackInfo::starter) return;
    constexpr double twoDays = 172800;    // seconds; the tile counts down only the last two days
    const double left = PackBox::starterEnd().secondsSince(DateTime::localNow());
    if (left > 0 && left < twoDays) label->setText(countdown(left));
}

void UIPackItem::OnClick() { HomeMenu::homeMenu->ShowPack(info); }
void UIPackItem::Validate() { object().setActive(PackBox::isWorthBuying(info)); }

}
