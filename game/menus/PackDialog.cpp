#include "game/menus/PackDialog.h"

namespace tess {

void PackDialog::describe(Describe<PackDialog>&) {}

}
