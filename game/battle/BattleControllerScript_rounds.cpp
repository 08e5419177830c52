#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/battle/Bots.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/BattleListener.h"

#include <algorithm>

// Between two rounds of the infection: all members stay in the room and see the best player and their rewards.
namespace tess {

void BattleControllerScript::BeginReloadRound(int winner) {
    gameProcess = GameProcess::restart;
    if (Ref<Object> stage = bestPlayerRoom ? bestPlayerRoom : battleCamera) stage->setActive(true);
    if (ps) {
        if (ps->CamerasOBJECT) ps->CamerasOBJECT->setActive(false);
        ps->wounds->painAlpha = 0;
        ps->paused = ps->onlooker = true;
    }
    if (NO) NO->SynhronizePlayers();
    RefreshPlayersTable();
    Players = world().all<PlayerScript>();
    tellBattle(&BattleListener::screenShown, false);
    auto own = std::ranges::find(playersInfo, ps, &PlayerInfo::ps);
    tellBattle(&BattleListener::roundEnded,
               ps && own != playersInfo.end() ? static_cast<int>(own - playersInfo.begin()) : -1, winner);
    if (ps) ps->Spectator(false);
    for (const Ref<PlayerScript>& bot : bots_->own()) {
        bot->SynhronizePlayer();    // a member may have missed news of the bot during a lost connection
        bot->Spectator(false);
    }
}

void BattleControllerScript::EndReloadRound() {
    if (gameProcess != GameProcess::restart) return;
    tellBattle(&BattleListener::screenShown, true);
    gameProcess = GameProcess::game;
    if (ps) {
        ps->paused = false;
        if (ps->CamerasOBJECT) ps->CamerasOBJECT->setActive(true);
        ps->RefreshStats();
        ps->SynhronizePlayer();
    }
    if (bestPlayerRoom) bestPlayerRoom->setActive(false);
    if (battleCamera) battleCamera->setActive(false);
    RefreshPlayersTable();
    tellBattle(&BattleListener::nextRound);
}

void BattleControllerScript::RespPlayer() {
    for (const Ref<PlayerScript>& avatar : ownAvatars()) {
        avatar->deadAlphaPos = Vector3(0);
        avatar->SendSetTeam(1, true, false, true, false);
        avatar->paused = false;
    }
}

// If this client's avatar is the best player, the members' likes are counted for it.
int BattleControllerScript::GetLikes() {
    if (!BestPlayer || !BestPlayer->view() || !ps) return 0;
    if (BestPlayer == ps) ps->Likes = BestPlayerLikes;
    BestPlayerLikes = 0;
    return ps->Likes;
}

}
