#include "game/menus/PauseMenu.h"

#include "game/ui/Tes2UI.h"

namespace tess {

void PauseMenu::describe(Describe<PauseMenu>& menu) { menu.method("ResumeGame", &PauseMenu::ResumeGame); }

void PauseMenu::ResumeGame() {
    if (Ref<Object> menu = Tes2UI::currentMenu()) menu->setActive(false);
}

}
