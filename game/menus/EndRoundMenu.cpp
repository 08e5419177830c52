#include "game/menus/EndRoundMenu.h"

#include "game/catalogue/EndGameStats.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/MainMenu.h"
#include "game/server/GameParamsScript.h"

namespace tess {

void EndRoundMenu::describe(Describe<EndRoundMenu>& menu) {
    menu.field("continueBtn", &EndRoundMenu::continueBtn)
        .field("timer", &EndRoundMenu::timer)
        .field("caption", &EndRoundMenu::caption)
        .field("gains", &EndRoundMenu::gains)
        .method("EndRound", &EndRoundMenu::EndRound)
        .method("onContionue", &EndRoundMenu::onContionue);
}

void EndRoundMenu::EndRound(Asset<EndGameStats> stats, int, const std::string& endGameCapture) {
    _endGameStats = stats;
    caption->setText(endGameCapture);
    gains->setText(Localize::BCS_exp + ": +" + std::to_string(stats->deltaExp));
    if (continueBtn) continueBtn->object().setActive(true);
    object().setActive(true);
    timer->ResetTimer(Tess::GPS->SecondsToStartNewRound);
    timer->label->setText(std::to_string(timer->timersecond));
    timer->object().setActive(stats->endGameType > EndGameType::netError);    // otherwise there is no next round
}

void EndRoundMenu::onContionue() {
    constexpr int muchGlory = 10, muchExperience = 35;    // the game asks for an opinion after such a good round
    Tes2UI::FindAndOpenDialog("dialog_showGameStats");
    if (_endGameStats->deltaGlory >= muchGlory || _endGameStats->deltaExp >= muchExperience) MainMenu::showRate = true;
    object().setActive(false);
}

}
