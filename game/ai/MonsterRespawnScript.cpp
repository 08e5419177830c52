#include "game/ai/MonsterRespawnScript.h"

namespace tess {

void MonsterRespawnScript::describe(Describe<MonsterRespawnScript>&) {}

}
