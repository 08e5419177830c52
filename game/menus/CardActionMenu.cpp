#include "game/menus/CardActionMenu.h"

#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/CraftTabCards.h"
#include "game/menus/SellTabCards.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void CardActionMenu::describe(Describe<CardActionMenu>& menu) {
    menu.field("btSell", &CardActionMenu::btSell)
        .field("btMerge", &CardActionMenu::btMerge)
        .field("hint", &CardActionMenu::hint)
        .method("OnClickMerge", &CardActionMenu::OnClickMerge)
        .method("OpenCraft", &CardActionMenu::OpenCraft)
        .method("OpenSell", &CardActionMenu::OpenSell);
}

void CardActionMenu::enabled() {
    if (!Tess::GPS) return;
    if (Tes2Menu::instance()->head->takeNews(HeadPanel::cardNews)) Tess::SS->SendStat("Open cards menu");
    selectedCard->ResetCard();
    OnInvalidate(true);
    choose({});
}

void CardActionMenu::chosen(const CardProgress& card) {
    panel->setActive(!Tess::GPS->cards.empty());
    btSell->setEnabled(bool(card));
    btMerge->object().setActive(bool(card));
    btMerge->offer(card ? Tess::GPS->GetPriceUpgardeCard(card.levelCard) : 0,
                   isMergeable(card, false) && !isAwaited("merge", card));
    const bool isTop = card.levelCard >= CardProgress::topLevel;
    const int others = card ? Tess::GPS->CardCount(card.index, 0) - (card.levelCard == 0) : 0;
    hint->setText(!card   ? Localize::T("Press a card to see what it does")
                  : isTop ? Localize::T("This is its top level")
                          : formatText(Localize::T("Takes one more {0} of the first level. You have {1}"),
                                       Localize::cards_name[card.index], others));
}

void CardActionMenu::OnClickMerge() {
    if (!btMerge->isConfirmed()) return;
    const CardProgress card = selectedCard->card();
    Tess::GPS->CardMerge(card.index, card.levelCard, Tess::GPS->GetPriceUpgardeCard(card.levelCard), -1, -1,
                         {*this, [this, card](bool done, const CardProgress& better) {
                              OnInvalidate(false);
                              choose(done ? better : card);
                              done ? Tes2UI::FindAndOpenDialog("dialog_merge") : tellRefusal();
                          }});
    btMerge->get<Button>()->setEnabled(false);
}

void CardActionMenu::OpenCraft() {
    const CardProgress card = selectedCard->card();
    if (Ref<CraftTabCards> page = Tes2Menu::instance()->OpenTab<CraftTabCards>("Craft_menu")) page->begin(card);
}

void CardActionMenu::OpenSell() {
    const CardProgress card = selectedCard->card();
    if (Ref<SellTabCards> page = Tes2Menu::instance()->OpenTab<SellTabCards>("Sell_menu")) page->sell(card);
}

}
