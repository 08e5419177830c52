/*
 * Describes no fields, as this base class has no data.
 */
#include "game/world/GameMapItem.h"

namespace tess {

void GameMapItem::describe(Describe<GameMapItem>&) {}

}
