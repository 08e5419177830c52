#include "game/menus/ShowGameStatsDialog.h"

#include "engine/base/format.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/server/GameParamsScript.h"

namespace tess {

void ShowGameStatsDialog::describe(Describe<ShowGameStatsDialog>& dialog) {
    dialog.field("fillAmount", &ShowGameStatsDialog::fillAmount)
        .field("numbers", &ShowGameStatsDialog::numbers)
        .field("onContinue", &ShowGameStatsDialog::onContinue)
        .method("OnOpen", &ShowGameStatsDialog::OnOpen)
        .method("onContinueClick", &ShowGameStatsDialog::onContinueClick);
}

void ShowGameStatsDialog::FillSlider() {
    if (!Tess::GPS || fillAmount.size() < 2) return;
    const GameParamsScript& profile = *Tess::GPS;
    show(0, profile.glory, profile.nextGloryOpen);
    const int character = profile.shownCharacter();
    const auto next = static_cast<size_t>(std::max(profile.characterLvl[character], 0)) + 1;
    if (next < profile.xpFromLvl.size())    // the last level has no next one
        show(1, profile.GetCurentExp(character), profile.xpFromLvl[next]);
}

void ShowGameStatsDialog::show(size_t row, int has, int needs) {
    fillAmount[row]->setFill(has >= needs ? 1 : static_cast<float>(has) / static_cast<float>(needs));
    if (row < numbers.size()) numbers[row]->setText(formatText("{0} / {1}", has, needs));
}

void ShowGameStatsDialog::onContinueClick() {
    onContinue.run(*this);
    if (Tess::BCS) Tess::BCS->ExitGame();
}

}
