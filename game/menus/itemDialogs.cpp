#include "game/menus/itemDialogs.h"

#include "engine/base/Json.h"
#include "engine/base/format.h"
#include "engine/base/utf8.h"
#include "engine/ui/Button.h"
#include "engine/ui/Look.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/platform/IPlatform.h"
#include "game/progress/OfferBox.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"
#include "game/ui/pictures.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

template<class Dialog, class Prepare>
void openDialog(std::string_view name, Prepare prepare) {
    Ref<Dialog> dialog = Tes2Menu::Find<Dialog>(name);
    if (!dialog) return;
    prepare(*dialog);
    dialog->object().setActive(true);
}

void close(Component& dialog) { dialog.object().getInParents<ModalChild>()->CloseOk(); }

}

void ThingDialog::describe(Describe<ThingDialog>& dialog) {
    dialog.field("title", &ThingDialog::title).field("about", &ThingDialog::about).field("tx", &ThingDialog::tx);
}

void ThingDialog::present(const FastInventar& thing) {
    title->setText(nameOf(thing));
    about->setText(aboutOf(thing));
    tx->setSprite(coloredPictureOf(thing));
}

// Items and their count

void BuyItemDialog::describe(Describe<BuyItemDialog>& dialog) {
    dialog.field("cnt", &BuyItemDialog::cnt)
        .field("limit", &BuyItemDialog::limit)
        .field("slider", &BuyItemDialog::slider)
        .field("btn", &BuyItemDialog::btn)
        .field("itemId", &BuyItemDialog::itemId)
        .method("onSlider", &BuyItemDialog::onSlider)
        .method("onEditCount", &BuyItemDialog::onEditCount)
        .method("onInc", &BuyItemDialog::onInc)
        .method("onDec", &BuyItemDialog::onDec)
        .method("onBuy", &BuyItemDialog::onBuy);
}

void BuyItemDialog::open(int item) {
    openDialog<BuyItemDialog>("dialog_buy_item", [&](BuyItemDialog& dialog) { dialog.itemId = item; });
}

void BuyItemDialog::enabled() {
    if (!Tess::GPS) return;
    const FastInventar item(InventarType::items, itemId);
    itemCount_ = 1;
    price_ = OfferBox::price(item);
    present(item);
    limit->setText(formatText(Localize::T("You have {0}. Up to {1} at once."),
                              Tess::GPS->inventarItems[static_cast<size_t>(itemId)], protocol::mostBoughtAtOnce));
    btn->setGold(true);
    btn->asksFor(wishFor("item", itemId));
    UpdateText(true);
}

void BuyItemDialog::UpdateText(bool inInput) {
    if (std::exchange(isUpdate_, true)) return;
    constexpr float most = 100;    // end of the slider; the buttons can go further
    if (inInput) cnt->setValue(std::to_string(itemCount_));
    btn->setText(inThousands(total()));
    btn->get<Button>()->setEnabled(isAllowed());
    limit->setColor(Look::current().colorOf(isAllowed() ? "dim" : "red"));
    slider->setValue(static_cast<float>(itemCount_ - 1) / most);
    isUpdate_ = false;
}

bool BuyItemDialog::isAllowed() const { return itemCount_ >= 1 && itemCount_ <= protocol::mostBoughtAtOnce; }

void BuyItemDialog::onSlider() {
    if (isUpdate_) return;
    itemCount_ = static_cast<int>(std::nearbyint(slider->value() * 100)) + 1;
    UpdateText(true);
}

void BuyItemDialog::onEditCount() {
    if (isUpdate_) return;
    itemCount_ = TryConvert::ToInt(cnt->value(), 0);
    UpdateText(false);
}

void BuyItemDialog::onInc() {
    itemCount_ = std::min(itemCount_ + 1, protocol::mostBoughtAtOnce);
    UpdateText(true);
}

void BuyItemDialog::onDec() {
    itemCount_ = std::clamp(itemCount_ - 1, 1, protocol::mostBoughtAtOnce);
    UpdateText(true);
}

void BuyItemDialog::onBuy() {
    if (Tess::SS->isAwaited(wishFor("item", itemId))) return;
    if (!isAllowed() || !Tes2Menu::CanPay(static_cast<int>(total()))) return;
    Tess::SS->BuyItem(itemId, itemCount_, OfferBox::price({InventarType::items, itemId}));
    Tess::SN->PostItemOnWall(itemId);
    close(*this);
}

// Rented things

void TariffDialog::describe(Describe<TariffDialog>& dialog) {
    dialog.field("buttons", &TariffDialog::buttons).method("onBuyClick", &TariffDialog::onBuyClick);
}

std::string TariffDialog::tariffName(size_t tariff) const {
    const std::string names[] = {Localize::is_one_day, Localize::is_one_week, Localize::is_unlimit};
    return names[tariff];
}

void TariffDialog::showPrices() {
    for (size_t i = 0; i < buttons.size(); ++i) {
        buttons[i]->object().setActive(priceOf(i) > 0);
        buttons[i]->setGold(true);
        buttons[i]->setText(upperCase(tariffName(i)) + " - " + inThousands(priceOf(i)));
        buttons[i]->asksFor(wish(i));
    }
}

void TariffDialog::onBuyClick() {
    const auto pressed = std::ranges::find_if(buttons, [](const Ref<PriceButton>& button) {
        return Button::current && button->owner() == Button::current->owner();
    });
    if (pressed == buttons.end()) return;
    const auto tariff = static_cast<size_t>(pressed - buttons.begin());
    if (Tess::SS->isAwaited(wish(tariff)) || !Tes2Menu::CanPay(priceOf(tariff))) return;
    buy(static_cast<int>(tariff));
    close(*this);
}

void RentItemDialog::describe(Describe<RentItemDialog>& dialog) { dialog.field("itemId", &RentItemDialog::itemId); }

void RentItemDialog::open(int item) {
    openDialog<RentItemDialog>("dialog_rent_item", [&](RentItemDialog& dialog) { dialog.itemId = item; });
}

void RentItemDialog::enabled() {
    if (!Tess::GPS) return;
    present({InventarType::spec, itemId});
    showPrices();
}

int RentItemDialog::priceOf(size_t tariff) const { return Tess::GPS->specItemsPrice1[static_cast<size_t>(itemId)][tariff]; }

std::string RentItemDialog::wish(size_t) const { return wishFor("rent", itemId); }

void RentItemDialog::buy(int tariff) {
    Tess::SS->BuySpecItem(itemId, tariff);
    Tess::SN->PostSpecOnWall(itemId);
}

void WeaponDialog::describe(Describe<WeaponDialog>& dialog) { dialog.field("weaponId", &WeaponDialog::weaponId); }

void WeaponDialog::open(int weapon) {
    openDialog<WeaponDialog>("dialog_gun", [&](WeaponDialog& dialog) { dialog.weaponId = weapon; });
}

// A weapon that a lesser one blocks stays blocked after its level was paid for, so that condition comes first.
void WeaponDialog::offer(int weapon) {
    const FastInventar thing(InventarType::weapons, weapon);
    if (WeaponRang::needUnlock(weapon)) return Tes2UI::MessageBox(Localize::T("A lesser weapon of this kind comes first"));
    if (WeaponRang::needParamsUpgrade(weapon)) return UnlockDialog::open(thing);
    if (Tes2Menu::CanPay(OfferBox::price(thing))) open(weapon);
}

void WeaponDialog::enabled() {
    if (!Tess::GPS) return;
    present({InventarType::weapons, weaponId});
    showPrices();
}

// Weapons are only sold for good.
int WeaponDialog::priceOf(size_t tariff) const {
    constexpr size_t forGood = 2;
    return tariff == forGood ? OfferBox::price({InventarType::weapons, weaponId}) : 0;
}

std::string WeaponDialog::wish(size_t) const { return wishFor("weapon", weaponId); }

void WeaponDialog::buy(int tariff) {
    Tess::SS->BuyWeapon(weaponId, tariff, OfferBox::price({InventarType::weapons, weaponId}));
    Tess::SN->PostWeaponOnWall(weaponId);
}

// Unlocking before the level

void UnlockDialog::describe(Describe<UnlockDialog>& dialog) {
    dialog.field("label", &UnlockDialog::label)
        .field("price", &UnlockDialog::price)
        .method("onUnlock", &UnlockDialog::onUnlock);
}

void UnlockDialog::open(const FastInventar& thing) {
    openDialog<UnlockDialog>("dialog_unlock", [&](UnlockDialog& dialog) { dialog.setFi(thing); });
}

int UnlockDialog::cost() const { return Tess::IS->needLevelPrice(needLevel_); }

void UnlockDialog::setFi(const FastInventar& thing) {
    fi_ = thing;
    needLevel_ = Tess::IS->needLevel(thing);
    label->setText(nameOf(thing) + ": " + formatText(Localize::need_level, needLevel_));
    price->setGold(true);
    price->setValue(cost());
    price->asksFor("unlock " + ItemUnlock::codeOf(fi_));
}

void UnlockDialog::onUnlock() {
    if (!Tes2Menu::CanPay(cost())) return;
    ItemUnlock::buy(ItemUnlock::codeOf(fi_), needLevel_, cost());
    close(*this);
}

}
