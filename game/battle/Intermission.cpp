#include "game/battle/Intermission.h"

#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/battle/Bots.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/BattleListener.h"

#include <algorithm>

namespace tess {

using GameProcess = Battle::GameProcess;

void Intermission::describe(Describe<Intermission>& pause) { pause.field("bestPlayerRoom", &Intermission::bestPlayerRoom); }

void Intermission::created() { battle_ = get<BattleControllerScript>(); }

EndGameType Intermission::GetTheResult(int winner) const {
    return roundReport::resultOf(*battle_->ps, winner, battle_->isWaiting);
}

void Intermission::CalculatePlayerStat(int winner) {
    for (const Ref<PlayerScript>& bot : get<Bots>()->own()) bot->TeamWinner = bot->team == winner && !bot->caught;
    const Ref<PlayerScript> own = battle_->ps;
    if (!own) return;
    own->Score = 0;
    EndGameStats = battle_->CalcGameStats(GetTheResult(winner), false, true);
    if (Tess::OH && Tess::OH->tempMap) Tess::OH->tempMap->endGameStats = EndGameStats;
    own->Score = static_cast<int>(EndGameStats->NewDeltaPoints);
    roundReport::send(battle_->gameType, *EndGameStats);
    battle_->RebuildPlayersTable(true);
    own->SynhronizePlayer();
}

void Intermission::BeginReloadRound(int winner) {
    battle_->gameProcess = GameProcess::restart;
    if (Ref<Object> stage = bestPlayerRoom ? bestPlayerRoom : battle_->battleCamera) stage->setActive(true);
    const Ref<PlayerScript> avatar = battle_->ps;
    if (avatar) {
        if (avatar->CamerasOBJECT) avatar->CamerasOBJECT->setActive(false);
        avatar->wounds->painAlpha = 0;
        avatar->paused = avatar->onlooker = true;
    }
    if (battle_->NO) battle_->NO->SynhronizePlayers();
    battle_->RefreshPlayersTable();
    Players = world().all<PlayerScript>();
    tellBattle(&BattleListener::screenShown, false);
    const auto& rows = battle_->playersInfo;
    const auto own = std::ranges::find(rows, avatar, &PlayerInfo::ps);
    tellBattle(&BattleListener::roundEnded, avatar && own != rows.end() ? static_cast<int>(own - rows.begin()) : -1, winner);
    if (avatar) avatar->Spectator(false);
    for (const Ref<PlayerScript>& bot : get<Bots>()->own()) {
        bot->SynhronizePlayer();    // a member may have missed news of the bot during a lost connection
        bot->Spectator(false);
    }
}

void Intermission::EndReloadRound() {
    if (battle_->gameProcess != GameProcess::restart) return;
    tellBattle(&BattleListener::screenShown, true);
    battle_->gameProcess = GameProcess::game;
    if (const Ref<PlayerScript> avatar = battle_->ps) {
        avatar->paused = false;
        if (avatar->CamerasOBJECT) avatar->CamerasOBJECT->setActive(true);
        avatar->RefreshStats();
        avatar->SynhronizePlayer();
    }
    if (bestPlayerRoom) bestPlayerRoom->setActive(false);
    if (battle_->battleCamera) battle_->battleCamera->setActive(false);
    battle_->RefreshPlayersTable();
    tellBattle(&BattleListener::nextRound);
}

void Intermission::RespPlayer() {
    for (const Ref<PlayerScript>& avatar : battle_->ownAvatars()) {
        avatar->deadAlphaPos = Vector3(0);
        avatar->SendSetTeam(1, true, false, true, false);
        avatar->paused = false;
    }
}

int Intermission::GetLikes() {
    const Ref<PlayerScript> own = battle_->ps;
    if (!BestPlayer || !BestPlayer->view() || !own) return 0;
    if (BestPlayer == own) own->Likes = BestPlayerLikes;
    BestPlayerLikes = 0;
    return own->Likes;
}

}
