#pragma once

#include "game/catalogue/FastInventar.h"

namespace tess {

// Some things are only in cases. A menu that can't open any has no buttons that lead there.
bool hasCases();
void showCaseOf(const FastInventar& thing);    // or the case itself

}
