#include "game/battle/OnlyInMode.h"

#include "game/core/Tess.h"
#include "game/rules/Battle.h"

namespace tess {

void OnlyInMode::describe(Describe<OnlyInMode>& object) { object.field("gameType", &OnlyInMode::gameType); }

void OnlyInMode::battleBegan() { object().setActive(Tess::BCS && Tess::BCS->gameType == gameType); }

}
