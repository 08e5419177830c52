#include "game/ai/MonsterRespawnScript.h"

namespace tess {

void MonsterRespawnScript::describe(Describe<MonsterRespawnScript>& place) {
    place.field("x", &MonsterRespawnScript::x).field("y", &MonsterRespawnScript::y).field("z", &MonsterRespawnScript::z);
}

}
