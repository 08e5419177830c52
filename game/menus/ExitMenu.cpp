#include "game/menus/ExitMenu.h"

#include "engine/app/App.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"

namespace tess {

void ExitMenu::describe(Describe<ExitMenu>& menu) {
    menu.method("OnExitButton", &ExitMenu::OnExitButton)
        .method("OnAppExitButton", &ExitMenu::OnAppExitButton)
        .method("OnCancelButton", &ExitMenu::OnCancelButton);
}

void ExitMenu::OnExitButton() {
    if (Tess::BCS) Tess::BCS->ExitToMainMenu();
}
void ExitMenu::OnAppExitButton() { App::current().quit(); }
void ExitMenu::OnCancelButton() { object().setActive(false); }

}
