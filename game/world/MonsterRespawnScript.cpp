/*
 * Describes no fields, as the class adds none to RespawnPoint.
 */
#include "game/world/MonsterRespawnScript.h"

namespace tess {

void MonsterRespawnScript::describe(Describe<MonsterRespawnScript>&) {}

}
