#include "game/battle/HordeController.h"

#include "engine/base/Random.h"
#include "engine/scene/World.h"
#include "game/battle/waves.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/rules/Pawn.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

namespace tess {

void HordeController::describe(Describe<HordeController>& rules) {
    rules.field("aliveLimit", &HordeController::aliveLimit)
        .field("wave", &HordeController::wave)
        .method("UpWave", &HordeController::UpWave)
        .method("PlayerDie", &HordeController::PlayerDie)
        .method("PlayerRespawn", &HordeController::PlayerRespawn);
}

void HordeController::start() {
    startTime = gameTime();
    invokeRepeating("UpWave", 0.5f, 60);
}

void HordeController::update() {
    constexpr float lastCheckMonstersDeltaTime = 2;    // seconds
    if (Tess::BCS->gameProcess != Battle::GameProcess::game) return;
    tellBattle(&BattleListener::timeLeft, static_cast<int>(gameTime() - startTime));
    if (playerDead || gameTime() - lastCheckMonstersTime < lastCheckMonstersDeltaTime) return;
    lastCheckMonstersTime = gameTime();
    const auto own =
        std::ranges::count_if(Pawn::livingMonsters(), [](const Ref<Pawn>& monster) { return monster->runsHere(); });
    if (own < aliveLimit) send();
}

void HordeController::send() const {
    const std::string kind = monsterOfHorde(Tess::OH->monsterKinds, wave);
    if (!kind.empty() && !Tess::WHS->monsterRespawnS.empty())
        Tess::BCS->NO->SpawnMonster(kind, anyOf(Tess::WHS->monsterRespawnS)->transform().position());
}

void HordeController::PlayerDie() {
    playerDead = true;
    Tess::BCS->EndGame(EndGameType::lose, true);
}

}
