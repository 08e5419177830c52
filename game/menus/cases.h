#pragma once

#include "game/catalogue/FastInventar.h"

namespace tess {

// True if this menu can open cases. Otherwise it hides the buttons that lead to things from cases.
bool hasCases();
void showCaseOf(const FastInventar& thing);    // shows the case, or the case that contains the thing

}
