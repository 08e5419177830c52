#include "engine/base/Allowance.h"
#include "engine/base/Log.h"
#include "engine/graphics/TextLayout.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/battle/Bots.h"
#include "game/battle/Reconnection.h"
#include "game/battle/roundResult.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/Claims.h"
#include "game/player/Looks.h"
#include "game/player/PlayerScript.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/rules/standing.h"

#include <algorithm>

// The table of players and bots, and the joining and leaving of members.
namespace tess {

namespace {

Ref<PlayerScript> avatarOf(const Ref<NetworkPlayer>& player) { return player ? player->avatar.as<PlayerScript>() : nullptr; }

}

// The final table keeps the rows of players who leave. The master ends the battle a moment before the others.
void BattleControllerScript::RebuildPlayersTable(bool always) {
    const bool isFinal = gameProcess == GameProcess::end || (NO && NO->isEnding());
    if (realtime().room() && (always || !isFinal)) {
        lastCountPlayersTime = realTime();
        std::vector<Ref<NetworkPlayer>> players = realtime().players();
        const auto& all = bots_->all();
        players.insert(players.end(), all.begin(), all.end());
        list(players);
    }
    RefreshPlayersTable();
}

void BattleControllerScript::RefreshPlayersTable() {
    if (!realtime().room()) return;
    for (const Ref<PlayerScript>& bot : bots_->own())    // other members get a call
        bot->Score = roundResult::scoreOfBot(*bot, KOOFICIENTBONUSESCALCULATE);
    refresh(orderOf(gameMode));
    for (const PlayerInfo& row : playersInfo) {
        if (row.ps && row.ps->presence() == Presence::lost) row.ps->Ghetto();
    }
    ShowNames(isSpectator() || (ps && ps->dead));
    if (isDoubled()) EndGame(EndGameType::exit, false);
}

// True when another client plays with the same account. This client then leaves.
bool BattleControllerScript::isDoubled() const {
    const std::string own = strip(realtime().player().nickname);
    return !own.empty() && std::ranges::count(playersInfo, own, &PlayerInfo::UID) > 1;
}

void BattleControllerScript::ShowNames(bool show) {
    for (const PlayerInfo& row : playersInfo) {
        if (row.ps) row.ps->looks->ShowName(show);
    }
}

Ref<PlayerScript> BattleControllerScript::FindPlayerByPP(const Ref<NetworkPlayer>& player) {
    if (!player) return {};
    if (player->isLocal()) return ps;
    if (Ref<PlayerScript> avatar = avatarOf(player)) return avatar;
    for (const PlayerInfo& row : playersInfo) {
        if (!row.ps || row.ps->player() != player) continue;
        player->avatar = row.ps;
        return row.ps;
    }
    return {};
}

void BattleControllerScript::PlayerSpawned(PlayerScript& avatar) {
    if (avatar.isOwn()) reconnection_->ownAvatarSpawned(avatar);
    if (gameTypeController) gameTypeController->PlayerSpawned(avatar);
}

void BattleControllerScript::SyncBot(const Ref<NetworkPlayer>& bot, bool isMine) {
    if (!bot || !bots_->add(*bot, isMine)) return;
    const Ref<PlayerScript> avatar = avatarOf(bot);
    if (avatar && avatar->view()->wasHereFirst()) knownBots_.insert(bot->nickname);
    playerJoined(*bot);
}

void BattleControllerScript::DropBot(const Ref<NetworkPlayer>& bot, bool) {
    if (bots_->remove(bot)) playerLeft(*bot);
}

Ref<PlayerScript> BattleControllerScript::SpawnBot(int team) { return bots_->spawn(team); }

// Slow connections

void BattleControllerScript::LaggerInfo() {
    if (gameTime() < _laggerInfo) return;
    logWarning(Localize::lagger);
    tellBattle(&BattleListener::chatLine, Localize::lagger);
    _laggerInfo = gameTime() + 2;
}

// News of the room

void BattleControllerScript::playerJoined(NetworkPlayer& player) {
    logInfo("New player: " + player.userId + " " + player.nickname);
    announce(player, Localize::player_joined);
    RebuildPlayersTable(false);
    rules().playerJoined(player);
}

// The bots of a leaving member leave with him.
void BattleControllerScript::playerLeft(NetworkPlayer& player) {
    announce(player, Localize::player_exit);
    for (const Ref<NetworkPlayer>& bot : bots_->broughtBy(player)) DropBot(bot, false);
    RebuildPlayersTable(false);
    rules().playerLeft(player);
}

// Bots that vanish with this client's connection, and return with it, have neither left nor joined, and those that a newcomer
// meets haven't joined either. All other lines are limited, since a member could fill the chat with them.
void BattleControllerScript::announce(const NetworkPlayer& player, const std::string& what) {
    if (!realtime().room()) knownBots_.insert(player.nickname);
    if (!realtime().room() || knownBots_.erase(player.nickname) > 0) return;
    static Allowance lines{0.2, 12};    // a whole room may join at once
    if (!lines.take(1, realTime())) return;
    tellBattle(&BattleListener::chatLine, strip(player.properties["@name"].as<std::string>("")) + ' ' + what);
}

void BattleControllerScript::masterSwitched(NetworkPlayer& master) {
    logInfo("MASTER: " + master.nickname);
    if (NO && gameTypeController) NO->CatchUp();
    if (master.isLocal()) rules().becameMaster();
}

void BattleControllerScript::playerChanged(NetworkPlayer& player, const Table& changes) {
    RebuildPlayersTable(false);
    const Ref<PlayerScript> avatar = FindPlayerByPP(player);
    if (!avatar) return;
    avatar->ReadSynhronizePlayer(changes);
    if (avatar->claims->hasSeenRound())
        avatar->Score = std::min(avatar->Score, static_cast<int>(roundResult::most(*avatar, KOOFICIENTBONUSESCALCULATE)));
}

void BattleControllerScript::roomChanged(const Table& changes, const Ref<NetworkPlayer>& writer) {
    if (NO && !reconnection_->isAway()) NO->UpdateState();
    rules().roomChanged(changes);
    for (const auto& [bot, news] : bots_->read(changes, writer)) {
        if (const Ref<PlayerScript> avatar = FindPlayerByPP(bot)) avatar->ReadSynhronizePlayer(news);
    }
}

// This client is in its room again after a lost connection. The room may not have heard of the hub and the avatar before.
void BattleControllerScript::goOn() {
    if (isLoadingWorldChanges || !NO) {
        const bool hasHub = makeHub();
        if (!hasHub) giveUp(Localize::connect_failed);
        if (!hasHub || isLoadingWorldChanges) return;
    }
    if (NO) NO->relearnMap();
    if (!NO || !gameTypeController) return;
    RebuildPlayersTable(true);    // after a reconnect, the room has new records of its members
    const bool hasEntered = gameProcess == GameProcess::game || gameProcess == GameProcess::restart;
    if (hasEntered && !ps && !isSpectator()) {
        gameProcess = GameProcess::start;
        enterAtOnce();
        gameTypeController->BeginGame();
    }
    NO->UpdateState();    // a new round lets all own avatars begin a life, so the bots must be there, too
    NO->CatchUp();
    NO->AskForRecords();
}

void BattleControllerScript::AskForRecords() {
    if (NO && !reconnection_->isAway()) NO->AskForRecords();
}

}
