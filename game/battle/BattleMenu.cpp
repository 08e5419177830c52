#include "game/battle/BattleMenu.h"

#include "engine/input/Input.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/ui/ModalChild.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

using GameProcess = Battle::GameProcess;

void BattleMenu::describe(Describe<BattleMenu>& battle) { battle.field("menu", &BattleMenu::menu); }

void BattleMenu::created() { battle_ = get<Battle>(); }
void BattleMenu::destroyed() { input::captureMouse(false); }

void BattleMenu::update() {
    if (!battle_->gameTypeController) return;    // the map is still loading
    if (TessInput::GetKeyDown(Key::Escape)) toggle();
    const bool isOpen = (Tess::OH && Tess::OH->isMenu()) || ModalPanel::currentDialog();
    const Ref<PlayerScript> avatar = battle_->ps;
    if (avatar && battle_->gameProcess == GameProcess::game) {
        avatar->paused = isOpen;
        tellBattle(&BattleListener::screenShown, !isOpen && !(Tess::OH && Tess::OH->emptyScreen));
    }
    input::captureMouse(!isOpen && !battle_->isReconnecting && !(avatar && avatar->paused));
}

// Players without an avatar can open the menu as well. The dialog for the team has its own exit, and stays until a choice.
void BattleMenu::toggle() {
    if (battle_->isChatting) return;    // the key only ends the typing
    if (battle_->tutorialGO) return battle_->ExitToMainMenu();
    if (Tes2Menu::goBack()) return;
    Ref<Object> open = Tes2UI::currentMenu();
    if (!open && menu)
        menu->setActive(true);
    else if (open && (open == menu || battle_->gameProcess != GameProcess::start))
        open->setActive(false);
}

}
