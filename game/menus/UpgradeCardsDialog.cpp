#include "game/menus/UpgradeCardsDialog.h"

#include "game/core/Tess.h"
#include "game/menus/CharMenu.h"
#include "game/menus/FieldCardsParent.h"
#include "game/server/GameParamsScript.h"

namespace tess {

void UpgradeCardsDialog::describe(Describe<UpgradeCardsDialog>& dialog) {
    dialog.field("card", &UpgradeCardsDialog::card)
        .field("details", &UpgradeCardsDialog::details)
        .field("upgradeBt", &UpgradeCardsDialog::upgradeBt)
        .method("OnUpgrade", &UpgradeCardsDialog::OnUpgrade);
}

void UpgradeCardsDialog::FillSlot(int character, int slot) {
    character_ = character;
    slot_ = slot;
    const CardProgress& worn = Tess::GPS->usedCard[character][slot];
    card->FillCard(worn);
    details->Fill(worn.index, worn.levelCard, slot == 0 ? PlayerGoods::characterTopLevel : CardProgress::topLevel);
    upgradeBt->object().setActive(slot > 0);
    upgradeBt->offer(Tess::GPS->GetPriceUpgardeCard(worn.levelCard),
                     FieldCardsParent::isMergeable(worn, true) && !FieldCardsParent::isAwaited("merge", worn));
}

void UpgradeCardsDialog::OnUpgrade() {
    if (!upgradeBt->isConfirmed()) return;
    const CardProgress& worn = Tess::GPS->usedCard[character_][slot_];
    Tess::GPS->CardMerge(worn.index, worn.levelCard, Tess::GPS->GetPriceUpgardeCard(worn.levelCard), character_, slot_,
                         {*this, [this](bool done, const CardProgress&) {
                              if (!done) FieldCardsParent::tellRefusal();
                              FillSlot(character_, slot_);
                              if (CharMenu::charMenu) CharMenu::charMenu->onItemSelect(CharMenu::charMenu->selectedChar);
                          }});
    upgradeBt->get<Button>()->setEnabled(false);
}

void MergeDialog::describe(Describe<MergeDialog>& dialog) {
    dialog.field("actionMenu", &MergeDialog::actionMenu)
        .field("mergeCard", &MergeDialog::mergeCard)
        .field("details", &MergeDialog::details)
        .field("fanfare", &MergeDialog::fanfare);
}

void MergeDialog::enabled() {
    const CardProgress card = actionMenu ? actionMenu->selectedCard->card() : CardProgress();
    if (!card) return;
    mergeCard->FillCard(card);
    details->Fill(card.index, card.levelCard, CardProgress::topLevel);
    fanfare->play();
}

}
