#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "game/progress/Bonuses.h"

namespace tess {

// An icon for each thing, in place of what stood there; the template has an ItemDescIcon. Money is told elsewhere.
void showBonuses(const Bonuses& bonuses, const Ref<Grid>& container, const Asset<Template>& icon);

}
