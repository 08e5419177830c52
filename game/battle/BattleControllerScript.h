#pragma once

#include "engine/base/List.h"
#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "game/battle/BonusCounters.h"
#include "game/battle/EndGameStats.h"
#include "game/battle/GameMode.h"

#include <optional>

namespace tess {

class GameTypeControllerBase;
class NetworkObjectScript;
class NetworkPlayer;
class PlayerScript;
class Spectator;
class TouchController;
class UIHUD;

// What the battles of one game type are like.
struct GameTypeConfig {
    GameType gametype = GameType::none;
    float damegeDelay = 3;    // seconds after a spawn without damage
    int gameMaxTime = 600;    // seconds
    static void describe(Describe<GameTypeConfig>& config);
};

// Runs a battle from the moment its map is there until it is left: it waits for the room, brings the rules of the game type,
// makes the own avatar, and knows who else plays.
class BattleControllerScript : public Component, public RealtimeListener {
    COMPONENT(BattleControllerScript, Component)

public:
    enum class GameProcess { start, game, restart, end, exit };
    GameProcess gameProcess = GameProcess::start;
    Ref<Object> tutorialGO;    // none outside the tutorial

    // Of the scene
    List<GameTypeConfig> gameTypeConfig;
    List<Color> teamColor;
    Color logColor;
    Ref<Object> battleCamera;    // shows the place while nobody plays
    Ref<TouchController> tc;
    Asset<Template> spectatorTemplate;
    Ref<UIHUD> hud;
    Ref<Object> menu;

    // The battle
    GameType gameType = GameType::none;
    GameMode gameMode = GameMode::shooter;
    float gravity = -15;    // of avatars
    float damegeDelay = 3;
    float updatePlayerTimeout = 4;    // seconds without news before an avatar counts as gone
    float gameStartTime = 0;          // both on the clock of realTime()
    int gameEndTime = 0;
    void restartClock();                      // the battle has all its time again
    void MissionSetParams(float goneTime);    // so many seconds have gone
    bool isTimeOver() const;
    void showTimer();
    bool secondaryMaster = false;    // counts votes beside the master
    Ref<PlayerScript> ps;            // the own avatar; none for a spectator
    Ref<NetworkObjectScript> NO;
    Ref<GameTypeControllerBase> gameTypeController;
    Ref<PlayerScript> CreatePlayer(Vector3 position, Quaternion rotation);
    void EnterGame();
    bool isSpectator() const;
    int playerId() const;    // the own avatar's network id; −1 without one

    // Who plays
    struct PlayerInfo {
        std::string Name, UID;
        int onlineId = -1;
        int Frags = 0, Infected = 0, Deaths = 0, Score = 0, GiveDamage = 0, Help = 0, Like = 0, Level = 0, Team = -1,
            serverId = 0;
        Ref<NetworkPlayer> pp;
        Ref<PlayerScript> ps;
    };
    List<PlayerInfo> playersInfo;    // the best first
    List<int> playersInTeam = List<int>(8);
    List<int> teamScore = List<int>(4);
    int currentNumPlayers = 0, currentNumDeadPlayers = 0;
    void RebuildPlayersTable(bool always);
    void RefreshPlayersTable();
    Ref<PlayerScript> FindPlayerById(int id) const;
    Ref<PlayerScript> FindPlayerByPP(const Ref<NetworkPlayer>& player);
    void ShowNames(bool show);
    void ShowFrag(const Ref<PlayerScript>& killer, const Ref<PlayerScript>& victim, int weaponType);
    BonusCounters bonusCounters;
    void PlayerSpawned(PlayerScript& avatar);

    // Bots are players with an avatar that a client runs.
    void SyncBot(const Ref<NetworkPlayer>& bot, bool isMine);
    void DropBot(const Ref<NetworkPlayer>& bot, bool isMine);

    // A lost connection is taken up again for as long as the room keeps the place.
    bool isReconnecting = false;
    std::optional<Vector3> lastPlace;    // of the own avatar, while the connection is lost

    void EndGame(EndGameType how, bool sendParams);
    void ExitGame();    // leaves the room, for the menu

protected:
    void created() override;
    void start() override;
    void update() override;
    void paused(bool on) override;
    void destroyed() override;

    void connectionFailed(int cause) override;
    void disconnected() override;
    void joinFailed(const std::string& reason) override;
    void playerJoined(NetworkPlayer& player) override;
    void playerLeft(NetworkPlayer& player) override;
    void playerChanged(NetworkPlayer& player, const Table& changes) override;
    void roomChanged(const Table& changes) override;

private:
    bool isInert() const;    // a copy of the controller that scenes may carry along
    void BeginGame();
    void placeBattleCamera();
    void CancelPending();
    void attachRules();
    void toggleMenu();
    void measureFrames();
    void FPSStats();
    void CMD_mastername();
    void CMD_gametime();
    void CMD_plist();
    void CMD_kick(const List<std::string>& words);
    void CMD_ban(const List<std::string>& words);
    Routine SyncPlayer();

    int _gameMaxTime = 600;    // seconds
    bool isLoadingWorldChanges = false;
    int _reconnectCnt = 0;
    float lastCountPlayersTime = 0;
    Ref<Spectator> _spectator;
    std::vector<Ref<NetworkPlayer>> _bots;
};

}
