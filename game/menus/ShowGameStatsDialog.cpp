#include "game/menus/ShowGameStatsDialog.h"

#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"

namespace tess {

void ShowGameStatsDialog::describe(Describe<ShowGameStatsDialog>& dialog) {
    dialog.field("fillAmount", &ShowGameStatsDialog::fillAmount)
        .field("onContinue", &ShowGameStatsDialog::onContinue)
        .method("OnOpen", &ShowGameStatsDialog::OnOpen)
        .method("onContinueClick", &ShowGameStatsDialog::onContinueClick);
}

void ShowGameStatsDialog::FillSlider() {
    if (!Tess::GPS || fillAmount.size() < 2) return;
    const GameParamsScript& profile = *Tess::GPS;
    const bool isFull = profile.glory >= profile.nextGloryOpen;
    fillAmount[0]->setFill(isFull ? 1 : static_cast<float>(profile.glory) / static_cast<float>(profile.nextGloryOpen));
    const int character = profile.shownCharacter();
    const auto level = static_cast<size_t>(std::max(profile.characterLvl[character], 0));
    if (level + 1 >= profile.xpFromLvl.size()) return;    // the last level has no next one
    const int from = profile.xpFromLvl[level], to = profile.xpFromLvl[level + 1];
    if (to > from)
        fillAmount[1]->setFill(static_cast<float>(profile.characterXp[character] - from) / static_cast<float>(to - from));
}

void ShowGameStatsDialog::onContinueClick() {
    onContinue.run(*this);
    if (Tess::BCS) Tess::BCS->ExitGame();
}

}
