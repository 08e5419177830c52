#include "game/menus/CardActionMenu.h"

#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/menus/CraftTabCards.h"
#include "game/menus/SellTabCards.h"
#include "game/server/GameParamsScript.h"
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
    if (Tes2Menu::instance()->head->takeNews(HeadPanel::cardNews)) TessAnalytics::SendStat("Open cards menu");
    CardProgress card = selectedCard->card();
    const List<CardProgress>& cards = Tess::GPS->cards;
    if (!cards.contains(card))
        card = cards.empty() ? CardProgress() : *std::ranges::min_element(cards, {}, &CardProgress::index);
    OnInvalidate(true);
    choose(card);
}

void CardActionMenu::chosen(const CardProgress& card) {
    btMerge->offer(card ? Tess::GPS->GetPriceUpgardeCard(card.levelCard) : 0,
                   isMergeable(card, false) && !isAwaited("merge", card));
    const bool isTop = card.levelCard >= CardProgress::topLevel;
    const int others = card ? Tess::GPS->CardCount(card.index, 0) - (card.levelCard == 0) : 0;
    hint->setText(!card   ? ""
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

void CardActionMenu::OpenCraft() { Tes2Menu::instance()->OpenTab("Craft_menu"); }

void CardActionMenu::OpenSell() {
    const CardProgress card = selectedCard->card();
    if (Ref<SellTabCards> page = Tes2Menu::instance()->OpenTab<SellTabCards>("Sell_menu")) page->sell(card);
}

}
