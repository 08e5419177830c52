/*
 * Describes no fields, since the listeners' base class holds no data.
 */
#include "game/rules/BattleListener.h"

namespace tess {

void BattleListener::describe(Describe<BattleListener>&) {}

}
