#include "game/menus/GuiseMenu.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "game/core/DataUtils.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/CharMenu.h"
#include "game/menus/MainMenu.h"
#include "game/menus/cases.h"
#include "game/platform/IPlatform.h"
#include "game/progress/CaseBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/SystemMessages.h"

#include <cmath>

namespace tess {

namespace {

constexpr int skins = 0;
constexpr DressGroup groups[] = {DressGroup::head,    DressGroup::body, DressGroup::spine,   DressGroup::nimb,
                                 DressGroup::forearm, DressGroup::foot, DressGroup::shoulder};
static_assert(std::size(groups) == PlayerGoods::clothesPlaces);

FastInventar thingOf(int place, int number) {
    return {place == skins ? InventarType::character : InventarType::characterSkin, number};
}

// True if a skin or a piece of clothing adds to this quality.
bool isRaised(size_t type) {
    auto adds = [type](const List<float>& bonuses) { return bonuses[type] != 0; };
    return std::ranges::any_of(Tess::GPS->clothesBonus, adds) || std::ranges::any_of(Tess::GPS->skinBonus, adds);
}

bool isOwned(int place, int number) {
    if (number < 0) return true;
    return (place == skins ? Tess::GPS->playerSkins : Tess::GPS->playerIsClothes)[static_cast<size_t>(number)] > 0;
}

int priceOf(int place, int number) {
    return number < 0 ? 0 : (place == skins ? Tess::GPS->skinPrice : Tess::GPS->clothesPrice)[static_cast<size_t>(number)];
}

int wornBy(int character, int place) {
    const GameParamsScript& profile = *Tess::GPS;
    return place == skins ? profile.numSkinsCharacters[character]
                          : profile.numClothesCharacters[character][static_cast<size_t>(place)];
}

}

void GuiseItem::describe(Describe<GuiseItem>& item) { item.field("itemId", &GuiseItem::itemId); }

void GuiseItem::Invalidate() {
    const int cost = priceOf(place, itemId);
    const bool isYours = isOwned(place, itemId);
    const std::string about = itemId < 0 ? ""
                              : isYours  ? Localize::T("ui_bought")
                              : cost > 0 ? inThousands(cost)
                                         : Localize::T("Only from cases");
    const FastInventar thing = thingOf(place, itemId);
    show(itemId < 0 ? Localize::is_no_item : CaseBox::nameOf(thing),
         itemId < 0 ? Name() : Name(CaseBox::record(thing)->name()), about, !isYours && cost > 0);
}

void GuiseItem::click() { object().getInParents<GuiseMenu>()->onItemSelect(*this); }

void CharItemParam::describe(Describe<CharItemParam>& row) {
    row.field("slider", &CharItemParam::slider)
        .field("sliderMain", &CharItemParam::sliderMain)
        .field("title", &CharItemParam::title)
        .field("value", &CharItemParam::value)
        .field("increment", &CharItemParam::increment);
}

void CharItemParam::show(size_t type, float own, float bonus) {
    constexpr float most[] = {200, 200, 10, 10};
    const float total = std::ceil(own + bonus);
    title->setText(Localize::BonusTypeStr[type] + ": ");
    slider->setValue(total / most[type]);
    sliderMain->setValue(own / most[type]);
    value->setText(shortest(total));
    increment->setText("+" + shortest(bonus));
}

void GuiseMenu::describe(Describe<GuiseMenu>& menu) {
    menu.field("container", &GuiseMenu::container)
        .field("itemTemplate", &GuiseMenu::itemTemplate)
        .field("filters", &GuiseMenu::filters)
        .field("positionsCam", &GuiseMenu::positionsCam)
        .field("title", &GuiseMenu::title)
        .field("state", &GuiseMenu::state)
        .field("price", &GuiseMenu::price)
        .field("apply", &GuiseMenu::apply)
        .field("findCase", &GuiseMenu::findCase)
        .field("teams", &GuiseMenu::teams)
        .field("sliders", &GuiseMenu::sliders)
        .method("onFilter", &GuiseMenu::onFilter)
        .method("OnTeamToggle", &GuiseMenu::OnTeamToggle)
        .method("UpdateChar", &GuiseMenu::UpdateChar)
        .method("onBuyClick", &GuiseMenu::onBuyClick)
        .method("onApplyClick", &GuiseMenu::onApplyClick)
        .method("onFindClick", &GuiseMenu::onFindClick);
}

Ref<MainMenu> GuiseMenu::menu() { return Tes2Menu::instance().as<MainMenu>(); }
int GuiseMenu::look() const { return Tess::GPS->appearance[selectedChar]; }

void GuiseMenu::created() { figure_ = get<FigureStage>(); }

void GuiseMenu::enabled() {
    if (!Tess::GPS || !menu()) return;
    selectedChar = CharMenu::charMenu && CharMenu::charMenu->selectedChar >= 0 ? CharMenu::charMenu->selectedChar
                                                                               : Tess::GPS->shownCharacter();
    figure_->turnTo(FigureStage::firstYaw);
    menu()->DressToCharacters(menu()->head->team, selectedChar, look());
    for (size_t side = 0; side < teams.size(); ++side) teams[side]->setValue(static_cast<int>(side) == menu()->head->team);
    filters[static_cast<size_t>(clothesTypeNum)]->setValue(true);
    Invalidate();
}

void GuiseMenu::update() {
    const auto place = static_cast<size_t>(clothesTypeNum);
    figure_->show(look(), place < positionsCam.size() ? positionsCam[place] : Vector3(0));
}

void GuiseMenu::onFilter() {
    const auto pressed = std::ranges::find(filters, Toggle::current);
    if (pressed == filters.end() || !(*pressed)->value()) return;
    clothesTypeNum = static_cast<int>(pressed - filters.begin());
    const bool isBehind = groups[clothesTypeNum] == DressGroup::spine;
    figure_->turnTo(FigureStage::firstYaw + (isBehind ? 180 : 0));
    Invalidate();
}

void GuiseMenu::OnTeamToggle() {
    if (!Toggle::current->value()) return;
    menu()->head->team = Toggle::current == teams[0] ? 0 : 1;
    ApplyDress();
}

// List

void GuiseMenu::Invalidate() {
    tempClothes = Tess::GPS->numClothesCharacters[selectedChar];
    playerSkin = wornBy(selectedChar, skins);
    for (const Ref<GuiseItem>& item : items) destroy(item->object());
    items.clear();
    if (clothesTypeNum == skins) {
        for (const Asset<SkinDescObj>& skin : Tess::IS->skins) {
            if (skin->forCharacter == selectedChar) makeItem(skin->id);
        }
    } else {
        makeItem(-1);
        for (const Asset<DressDescObj>& clothes : Tess::IS->dressItems) {
            if (clothes->group == groups[clothesTypeNum]) makeItem(clothes->id);
        }
    }
    Ref<GuiseItem> worn = items.empty() ? nullptr : items[0];
    for (const Ref<GuiseItem>& item : items) {
        if (item->itemId == wornBy(selectedChar, clothesTypeNum)) worn = item;
    }
    onItemSelect(worn);
}

void GuiseMenu::makeItem(int thing) {
    Ref<GuiseItem> item = copy(itemTemplate, container->object()).get<GuiseItem>();
    item->place = clothesTypeNum;
    item->itemId = thing;
    item->object().setName(thing < 0 ? "nothing" : CaseBox::record(thingOf(clothesTypeNum, thing))->name());
    item->Invalidate();
    items.push_back(item);
}

void GuiseMenu::onItemSelect(const Ref<GuiseItem>& item) {
    if (selectedItem && selectedItem != item) selectedItem->setSelected(false);
    selectedItem = item;
    if (!item) return;
    item->setSelected(true);
    const int place = item->place, thing = item->itemId, cost = priceOf(place, thing);
    (place == skins ? playerSkin : tempClothes[static_cast<size_t>(place)]) = thing;
    const bool isYours = isOwned(place, thing), isWorn = wornBy(selectedChar, place) == thing;
    title->setText(item->title->text());
    state->setText(isWorn ? Localize::T("Worn now") : isYours || cost > 0 ? "" : Localize::T("Only from cases"));
    price->setGold(true);
    price->asksFor(wishFor(place == skins ? "skin" : "clothes", thing));
    price->setValue(cost);
    price->object().setActive(!isYours && cost > 0);
    apply->object().setActive(isYours && !isWorn);
    findCase->object().setActive(!isYours && cost == 0 && hasCases());
    showBonuses(place, thing);
    ApplyDress();
}

void GuiseMenu::showBonuses(int place, int thing) {
    const GameParamsScript& profile = *Tess::GPS;
    const auto& table = place == skins ? profile.skinBonus : profile.clothesBonus;
    for (size_t type = 0; type < sliders.size(); ++type) {
        sliders[type]->object().setActive(isRaised(type));
        sliders[type]->show(type, profile.ParameterValue(type), thing < 0 ? 0 : table[static_cast<size_t>(thing)][type]);
    }
}

void GuiseMenu::ApplyDress() {
    const List<Ref<DressScript>>& figures = menu()->dressCharacter;
    if (static_cast<size_t>(look()) < figures.size())
        figures[look()]->Wear(playerSkin, menu()->head->team, DataUtils::Join(tempClothes, ';'));
}

void GuiseMenu::UpdateChar() {
    if (!object().isActive() || !Tess::GPS) return;
    for (const Ref<GuiseItem>& item : items) item->Invalidate();
    onItemSelect(selectedItem);
}

// Buying and wearing

void GuiseMenu::onBuyClick() {
    const int thing = selectedItem->itemId;
    if (!Tes2Menu::CanPay(priceOf(clothesTypeNum, thing))) return;
    if (clothesTypeNum == skins) {
        Tess::SS->BuySkin(thing);
        Tess::SN->PostSkinOnWall(thing);
    } else {
        Tess::SS->BuyClothes(thing);
        Tess::SN->PostClothesOnWall(thing);
    }
}

void GuiseMenu::onApplyClick() {
    if (clothesTypeNum == skins) {
        if (selectedChar != Tess::GPS->playerCharacter)
            SystemMessages::tellInMenu(
                formatText(Localize::T("{0} goes into battle now"), Localize::characterName[selectedChar]));
        return Tess::SS->SetSkin(selectedItem->itemId);
    }
    List<int>& worn = Tess::GPS->numClothesCharacters[selectedChar];
    worn[static_cast<size_t>(clothesTypeNum)] = selectedItem->itemId;
    Tess::SS->SetClothes(selectedChar, worn);
}

void GuiseMenu::onFindClick() { showCaseOf(thingOf(clothesTypeNum, selectedItem->itemId)); }

}
