#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "game/progress/Bonuses.h"

namespace tess {

// Replaces the container's icons by one for each thing; `icon` has an ItemDescIcon. Money has no icon here.
void showBonuses(const Bonuses& bonuses, const Ref<Grid>& container, const Asset<Template>& icon);

}
