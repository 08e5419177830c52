#include "engine/base/Settings.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/battle/Reconnection.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/player/Spectator.h"
#include "game/progress/MissionBox.h"
#include "game/rules/BattleListener.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/Tes2UI.h"

// The end of a battle, and the player's earnings.
namespace tess {

namespace {

constexpr float leastPlayed = 0.2f;    // seconds; a battle that ends sooner was already over when the player joined

}

void BattleControllerScript::EndGame(EndGameType how, bool) {
    if (gameProcess == GameProcess::exit || (gameProcess == GameProcess::end && how == _lastEndGameType)) return;
    _lastEndGameType = how;
    gameProcess = GameProcess::end;
    if (std::exchange(isReconnecting, false)) realtime().disconnect();    // it would rejoin this room from the menu
    if (battleCamera) battleCamera->setActive(true);
    tellBattle(&BattleListener::screenShown, false);
    if (how >= EndGameType::win && NO) NO->tellEnd();
    if (how >= EndGameType::win) closeRoom();
    const bool hasJustCome = realtime().player().number() > 1 && realTime() - beganAt_ < leastPlayed && !tutorialGO;
    if (how >= EndGameType::win && hasJustCome) return giveUp(Localize::T("This battle is over"));
    if (how >= EndGameType::win && showResults(how)) return;
    if (tutorialGO && ps) {
        settings().set("characterOffered", 1);    // the server offers it because of this report
        roundReport::send(gameType, *CalcGameStats(EndGameType::exit, false, false));
    }
    if (how == EndGameType::netError) SystemMessages::tellInMenu(reconnection_->whyLost());
    realtime().leaveRoom();
    ExitGame();
}

// Hides the room, so that nobody joins a battle that is over.
void BattleControllerScript::closeRoom() {
    const Ref<NetworkRoom> room = realtime().room();
    if (!room) return;
    room->setVisible(false);
    if (realtime().player().isMaster()) room->setOpen(false);
}

// Shows the results at the end of the battle. The player leaves the battle from there.
bool BattleControllerScript::showResults(EndGameType how) {
    const Ref<Object> dialog = Tes2UI::FindObject("dialog_results");
    if (!dialog || !(ps || _spectator) || tutorialGO) return false;
    RefreshPlayersTable();    // includes the last kill
    Asset<EndGameStats> stats = make<EndGameStats>();
    if (gameType == GameType::mission && how == EndGameType::win) {
        stats = CalcGameStats(how, false, true);
        // The server only pays for missions that are open to the player. He may have followed a friend into another one.
        MissionBox::updateMissions();
        const MissionDesc mission = MissionBox::FindMissionById(Tess::OH->tempMap->missionId);
        stats->deltaExp = mission.enabled ? Tess::OH->pointsFroMission : 0;
        stats->deltaMoney = mission.enabled ? mission.money : 0;
    }
    stats->endGameType = how;
    if (ps) ps->paused = true;
    if (ps && ps->CamerasOBJECT) ps->CamerasOBJECT->setActive(false);
    if (_spectator) _spectator->object().setActive(false);
    Tess::OH->setIsMenu(true);
    const int seconds = static_cast<int>(realTime() - gameStartTime);
    dialog->setActive(true);
    return dialog->sendTo("Open", std::vector<Value>{stats, seconds, endGameTitle});
}

void BattleControllerScript::ExitGame() {
    if (isReconnecting) return;
    gameProcess = GameProcess::end;
    if (ps && realtime().room()) realtime().destroy(ps->object());
    LoadMainMenu();
}

void BattleControllerScript::LoadMainMenu() {
    if (Tess::OH) Tess::OH->setIsMenu(false);
    realtime().leaveRoom();
    world().load("MainMenu");
}

void BattleControllerScript::Revive() {
    gameProcess = GameProcess::game;
    if (ps) ps->Respawn();
}

Asset<EndGameStats> BattleControllerScript::CalcGameStats(EndGameType how, bool, bool calcBonus) {
    if (calcBonus) sumBonuses = roundReport::bonusLines(*this, how);
    return roundReport::earnings(*this, how, KOOFICIENTBONUSESCALCULATE);
}

}
