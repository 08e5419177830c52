#include "game/menus/cases.h"

#include "game/menus/CasesDialog.h"
#include "game/ui/Tes2UI.h"

namespace tess {

bool hasCases() { return bool(Tes2UI::FindDialog<CasesDialog>("dialog_case")); }

void showCaseOf(const FastInventar& thing) {
    if (Ref<CasesDialog> dialog = Tes2UI::FindDialog<CasesDialog>("dialog_case")) dialog->ShowDialog(thing);
}

}
