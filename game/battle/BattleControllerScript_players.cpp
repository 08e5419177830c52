#include "engine/base/Allowance.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/graphics/TextLayout.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/battle/roundResult.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/shownName.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/BotPlayer.h"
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

constexpr int mostReconnects = 3;
constexpr std::string_view botPrefix = "bot@";

Ref<PlayerScript> avatarOf(const Ref<NetworkPlayer>& player) { return player ? player->avatar.as<PlayerScript>() : nullptr; }

}

void BattleControllerScript::RebuildPlayersTable(bool always) {
    if (realtime().room() && (always || gameProcess != GameProcess::end)) {
        lastCountPlayersTime = realTime();
        std::erase_if(_bots, [](const Ref<NetworkPlayer>& bot) { return !bot; });
        std::vector<Ref<NetworkPlayer>> players = realtime().players();
        players.insert(players.end(), _bots.begin(), _bots.end());
        list(players);
    }
    RefreshPlayersTable();
}

void BattleControllerScript::RefreshPlayersTable() {
    if (!realtime().room()) return;
    for (const Ref<NetworkPlayer>& bot : _bots) {
        if (Ref<PlayerScript> avatar = avatarOf(bot); avatar && avatar->runsHere())    // other members get a call
            avatar->Score = roundResult::scoreOfBot(*avatar, KOOFICIENTBONUSESCALCULATE);
    }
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
    // The connection may be lost again before the avatar starts. Then the avatar is gone.
    if (isReconnecting && avatar.isOwn() && realtime().room()) {
        _reconnectCnt = 0;
        isReconnecting = false;
        const auto last = lastLives.find(realtime().player().nickname);
        const bool goesOn = last != lastLives.end() && last->second.place == avatar.transform().position();
        if (goesOn) avatar.rotationX = lastView_.x, avatar.rotationY = lastView_.y;
    }
    if (gameTypeController) gameTypeController->PlayerSpawned(avatar);
}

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
    RebuildPlayersTable(true);
    rules().playerJoined(player);
}

// The bots of a leaving member leave with him.
void BattleControllerScript::playerLeft(NetworkPlayer& player) {
    announce(player, Localize::player_exit);
    for (const Ref<NetworkPlayer>& bot : std::vector(_bots)) {
        if (Ref<BotPlayer> his = bot.as<BotPlayer>(); his && his->realOwner == player) DropBot(bot, false);
    }
    RebuildPlayersTable(false);
    rules().playerLeft(player);
}

// Limits the lines about joining and leaving, since a member could fill the chat with them.
void BattleControllerScript::announce(const NetworkPlayer& player, const std::string& what) const {
    static Allowance lines{0.2, 12};    // a whole room may join at once
    if (!lines.take(1, realTime())) return;
    tellBattle(&BattleListener::chatLine, strip(player.properties["@name"].as<std::string>("")) + ' ' + what);
}

// A changed master could hold up the battle. The patience is longer than any stall of an honest one's line.
void BattleControllerScript::watchMaster() {
    constexpr float patience = 20;    // seconds
    const Ref<NetworkRoom> room = realtime().room();
    if (!room || isReconnecting || realtime().player().isMaster() || !rules().waitsForMaster()) stuckSince_ = realTime();
    const bool waits = realTime() - stuckSince_ > patience;
    if (std::exchange(tellsWaiting_, waits) != waits && room) room->waitForMaster(waits);
}

void BattleControllerScript::masterSwitched(NetworkPlayer& master) {
    logInfo("MASTER: " + master.nickname);
    stuckSince_ = realTime();
    tellsWaiting_ = false;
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
    if (NO && !isAway_) NO->UpdateState();
    rules().roomChanged(changes);
    for (const auto& [key, value] : changes) {
        if (!key.starts_with(botPrefix) || value.empty()) continue;
        auto bot = std::find_if(_bots.begin(), _bots.end(),
                                [&](const Ref<NetworkPlayer>& bot) { return bot && bot->nickname == key; });
        if (bot == _bots.end() || bot->as<BotPlayer>()->realOwner != writer || writer->isLocal()) continue;
        Table news = value.as<Table>({});
        (*bot)->properties.merge(news);
        if (Ref<PlayerScript> avatar = FindPlayerByPP(*bot)) avatar->ReadSynhronizePlayer(news);
    }
}

// A lost connection

void BattleControllerScript::disconnected() {
    if (realtime().offlineMode() || gameProcess == GameProcess::end) return;
    whyLost_ = realtime().farewell();
    if (_reconnectCnt < mostReconnects && realtime().reconnectAndRejoin()) {
        isReconnecting = isAway_ = true;
        ++_reconnectCnt;
        if (gameProcess == GameProcess::game) tellBattle(&BattleListener::connectionLost);
    } else {
        isReconnecting = false;
        EndGame(EndGameType::netError, false);
    }
}

void BattleControllerScript::roomJoined() {
    if (isReconnecting) startRoutine(comeBack());
}

// When the time is over, the battle waits for the master's end, and for what this client has missed. Otherwise a stall or a cut
// in the last seconds would leave players with different results.
void BattleControllerScript::waitForNews() {
    constexpr float patience = 10;    // seconds; the master may have a changed program or a worse line
    if (!isTimeOver()) return;
    if (!waitsSince_ || realTime() > *waitsSince_ + 2 * patience) waitsSince_ = realTime();    // each round has an end
    const bool isAlone = !realtime().room() || realtime().player().isMaster();
    const bool isInformed = !isAway_ && NO && !NO->isBehind() && (isAlone || NO->knowsEnd());
    if (!isInformed && realTime() < *waitsSince_ + patience) gameEndTime = static_cast<int>(realTime()) + 1;
}

void BattleControllerScript::AskForRecords() {
    if (NO && !isAway_) NO->AskForRecords();
}

Routine BattleControllerScript::comeBack() {
    for (int frames = 0; frames < 2; ++frames) co_await nextFrame();    // until the room's objects have started
    if (!realtime().room()) co_return;                                  // disconnected again; the next reconnect continues
    _reconnectCnt = 0;
    isReconnecting = isAway_ = false;
    if (Tess::OH && Tess::OH->followRoom()) co_return;
    if (isLoadingWorldChanges || !NO) {    // the connection may have been lost before the room heard of the hub
        const bool hasHub = makeHub();
        if (!hasHub) giveUp(Localize::connect_failed);
        if (!hasHub || isLoadingWorldChanges) co_return;
    }
    if (NO) NO->relearnMap();
    if (!NO || !gameTypeController) co_return;
    const bool hasEntered = gameProcess == GameProcess::game || gameProcess == GameProcess::restart;
    if (hasEntered && !ps && !isSpectator()) {    // the room hasn't heard of the avatar, either
        gameProcess = GameProcess::start;
        enterAtOnce();
        gameTypeController->BeginGame();
    }
    NO->UpdateState();    // a new round lets all own avatars begin a life, so the bots must be there, too
    NO->CatchUp();
    NO->AskForRecords();
}

void BattleControllerScript::joinFailed(wire::Reason reason) {
    if (!isReconnecting) return;
    isReconnecting = false;
    whyLost_ = reason;
    EndGame(EndGameType::netError, false);
}

}
