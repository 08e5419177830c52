#include "game/menus/cases.h"

#include "game/menus/MainMenu.h"

#include <array>

namespace tess {

bool hasCases() { return bool(MainMenu::dialog("dialog_case")); }

void showCaseOf(const FastInventar& thing) {
    if (Ref<Object> dialog = MainMenu::dialog("dialog_case")) dialog->sendTo("ShowDialog", std::array<Value, 2>{thing.Type, thing.Num});
}

}
