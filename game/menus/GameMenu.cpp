#include "game/menus/GameMenu.h"

#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/hud/TeamStartMenu.h"
#include "game/menus/ExitMenu.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"

namespace tess {

void GameMenu::describe(Describe<GameMenu>& menu) {
    menu.field("changeTeam", &GameMenu::changeTeam)
        .method("Resume", &GameMenu::Resume)
        .method("ExitMain", &GameMenu::ExitMain)
        .method("ChangeTeam", &GameMenu::ChangeTeam);
}

void GameMenu::enabled() {
    Tes2Menu::enabled();
    const bool hasSide = Tess::BCS && Tess::BCS->ps && Tess::BCS->ps->team >= 0;    // spectators have none
    const GameTypeTraits& traits = rules().traits();
    if (changeTeam) changeTeam->setActive(traits.choosesSides && !traits.keepsSides && hasSide);
}

void GameMenu::ExitMain() {
    if (Ref<ExitMenu> question = Find<ExitMenu>("EXIT_MENU")) question->object().setActive(true);
}

// The dialog for the team is also a full-screen menu and replaces this one.
void GameMenu::ChangeTeam() {
    if (!Tess::BCS || !Tess::BCS->ps) return;
    Tess::BCS->ps->paused = true;
    Tes2UI::FindAndOpenMenu<TeamStartMenu>("start_teams");
}

}
