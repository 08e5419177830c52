#include "game/menus/SelectCardsMenu.h"

#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

void SelectCardsMenu::describe(Describe<SelectCardsMenu>& menu) {
    menu.field("selectBt", &SelectCardsMenu::selectBt)
        .field("replaceBt", &SelectCardsMenu::replaceBt)
        .field("takeOffBt", &SelectCardsMenu::takeOffBt)
        .field("upgradeBt", &SelectCardsMenu::upgradeBt)
        .field("CardIsUsedLabel", &SelectCardsMenu::CardIsUsedLabel)
        .field("place", &SelectCardsMenu::place)
        .method("OnSelect", &SelectCardsMenu::OnSelect)
        .method("OnReplace", &SelectCardsMenu::OnReplace)
        .method("OnTakeOff", &SelectCardsMenu::OnTakeOff)
        .method("OnClickMerge", &SelectCardsMenu::OnClickMerge);
}

const CardProgress& SelectCardsMenu::worn() const { return Tess::GPS->usedCard[selectChar][slot]; }

void SelectCardsMenu::OnSelectSlot(int character, int newSlot) {
    selectChar = character;
    slot = newSlot;
    Tes2Menu::instance()->head->takeNews(HeadPanel::cardNews);
    for (const Ref<Button>& button : {selectBt, replaceBt, takeOffBt})
        button->setEnabled(!Tess::SS->isAwaited(wishFor("wear", character, slot)));
    place->setText(formatText(Localize::T("Card {0} of {1}"), slot, Localize::characterName[character]));
    OnInvalidate(true);
    usedCard = true;
    choose(worn());
}

// Why the card can't be put here: it, or one of its category, is worn in another place.
std::string SelectCardsMenu::conflict(const CardProgress& card) const {
    const auto categoryOf = [](int index) { return Tess::IS->cardParams[index]->category; };
    for (int other = 1; other < PlayerGoods::cardSlots; ++other) {
        const CardProgress& there = Tess::GPS->usedCard[selectChar][other];
        if (other == slot || !there || categoryOf(there.index) != categoryOf(card.index)) continue;
        if (there.index != card.index)
            return formatText(Localize::not_insert[1], Localize::cards_name[card.index], Localize::cards_name[there.index]);
        return Localize::not_insert[there.levelCard == card.levelCard ? 0 : 2];
    }
    return "";
}

void SelectCardsMenu::chosen(const CardProgress& card) {
    const bool isWorn = std::exchange(usedCard, false);
    const std::string problem = !card ? Localize::ui_select_card : isWorn ? "" : conflict(card);
    CardIsUsedLabel->setText(problem);
    const bool fits = card && !isWorn && problem.empty();
    selectBt->object().setActive(fits && !worn());
    replaceBt->object().setActive(fits && worn());
    takeOffBt->object().setActive(isWorn && card);
    const bool isBetter = isMergeable(card, isWorn) && !isAwaited("merge", card);
    upgradeBt->object().setActive(isBetter);
    upgradeBt->offer(card ? Tess::GPS->GetPriceUpgardeCard(card.levelCard) : 0, isBetter);
    upgradesWorn_ = isWorn;
}

void SelectCardsMenu::OnSelect() { replace(selectedCard->card()); }
void SelectCardsMenu::OnTakeOff() { replace({}); }

void SelectCardsMenu::replace(const CardProgress& card) {
    Tess::GPS->ReplaceCard(card, selectChar, slot, {*this, [this](bool done, const CardProgress&) {
                                                        HeadPanel& head = *Tes2Menu::instance()->head;
                                                        if (done) return head.select(head.indexOf("char_menu"), false);
                                                        tellRefusal();
                                                        OnSelectSlot(selectChar, slot);
                                                    }});
    for (const Ref<Button>& button : {selectBt, replaceBt, takeOffBt}) button->setEnabled(false);
}

void SelectCardsMenu::OnClickMerge() {
    if (!upgradeBt->isConfirmed()) return;
    const CardProgress card = selectedCard->card();
    const bool isWorn = upgradesWorn_;
    Tess::GPS->CardMerge(card.index, card.levelCard, Tess::GPS->GetPriceUpgardeCard(card.levelCard),
                         isWorn ? selectChar : -1, isWorn ? slot : -1,
                         {*this, [this, card, isWorn](bool done, const CardProgress& better) {
                              if (!done) tellRefusal();
                              OnInvalidate(false);
                              usedCard = isWorn;
                              choose(done ? better : card);
                          }});
    upgradeBt->get<Button>()->setEnabled(false);
}

}
