#include "game/battle/BattleControllerScript.h"

#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/ObjectsHolderScript.h"
#include "game/core/Tess.h"

namespace tess {

void BattleControllerScript::describe(Describe<BattleControllerScript>& controller) {
    controller.field("isReconnecting", &BattleControllerScript::isReconnecting).method("ExitGame", &BattleControllerScript::ExitGame);
}

void BattleControllerScript::created() { Tess::BCS = *this; }
void BattleControllerScript::destroyed() { Tess::release(Tess::BCS, *this); }

void BattleControllerScript::start() {
    realtime().queueRunning = true;    // held back since the level began to load
    Tess::OH->EndLoading();
}

void BattleControllerScript::ExitGame() {
    realtime().leaveRoom();
    world().load("MainMenu");
}

}
