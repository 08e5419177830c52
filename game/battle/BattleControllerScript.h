#pragma once

#include "engine/base/List.h"
#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "game/battle/BonusCounters.h"
#include "game/battle/EndGameStats.h"
#include "game/battle/GameMode.h"
#include "game/battle/GameTypeConfigObject.h"

#include <optional>

namespace tess {

class GameTypeControllerBase;
class NetworkObjectScript;
class NetworkPlayer;
class PlayerScript;
class Spectator;
class Texture;
class TouchController;
class UIHUD;

// What the battles of one game type are like.
struct GameTypeConfig {
    GameType gametype = GameType::none;
    float damegeDelay = 3;                 // seconds after a spawn without damage
    int gameMaxTime = 600;                 // seconds
    Asset<GameTypeConfigObject> config;    // what only this type has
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
    Ref<Object> bestPlayerRoom;    // seen between the rounds of the infection
    // In the order of roundResult::Worth
    List<float> KOOFICIENTBONUSESCALCULATE{5, 10, 15, 5, 0.05f, 0.02f, 20, 0.5f, 1};

    // The battle
    GameType gameType = GameType::none;
    GameMode gameMode = GameMode::shooter;
    Asset<GameTypeConfigObject> getGameTypeConfig() const;    // none where the type has none
    float gravity = -15;                                      // of avatars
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
    List<Ref<Object>> playersRIP;                        // where somebody waits for help
    Vector3 GetRndPoint(Vector3 from, Vector3 enemy);    // somewhere to walk to
    static bool IsNormPing(float milliseconds);
    void LaggerInfo();    // the player learns that his connection is slow

    // Bots are players with an avatar that a client runs.
    void SyncBot(const Ref<NetworkPlayer>& bot, bool isMine);
    void DropBot(const Ref<NetworkPlayer>& bot, bool isMine);

    // A lost connection is taken up again for as long as the room keeps the place.
    bool isReconnecting = false;
    std::optional<Vector3> lastPlace;    // of the own avatar, while the connection is lost

    void EndGame(EndGameType how, bool sendParams);
    void ExitGame();    // leaves the room, for the menu; not while a lost connection is being taken up
    void ExitToMainMenu() { EndGame(EndGameType::exit, false); }
    void LoadMainMenu();
    void Revive();

    // What a round was worth. The infection reports it after each one, the others never.
    Asset<tess::EndGameStats> CalcGameStats(EndGameType how, bool calcFinal, bool calcBonus);
    Asset<tess::EndGameStats> EndGameStats;    // of the last round
    EndGameType GetTheResult(int winner);
    void CalculatePlayerStat(int winner);
    void RoundEnd(EndGameType how);
    List<Asset<Texture>> sumBonusesTex;    // its lines, in three lists
    List<std::string> sumBonusesStr;
    List<int> sumBonusesExp;

    // Between two rounds of the infection, and at the beginning of one
    void BeginReloadRound(int winner);
    void EndReloadRound();
    void RespPlayer();
    Ref<PlayerScript> BestPlayer;
    int BestPlayerLikes = 0;
    List<Ref<PlayerScript>> Players;
    int GetLikes();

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
    void masterSwitched(NetworkPlayer& master) override;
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
    bool isDoubled() const;
    void announce(const NetworkPlayer& player, const std::string& what) const;
    void sumRoundBonuses(EndGameType how);
    void report(const tess::EndGameStats& stats);
    std::vector<Ref<PlayerScript>> ownBots() const;    // that this client runs
    void showRewards(int winner);

    int _gameMaxTime = 600;    // seconds
    bool isLoadingWorldChanges = false;
    GameProcess loggedProcess_ = GameProcess::start;
    int _reconnectCnt = 0;
    float lastCountPlayersTime = 0;
    Ref<Spectator> _spectator;
    std::vector<Ref<NetworkPlayer>> _bots;
    List<Ref<Object>> pointList;
    float _laggerInfo = 0;    // when the next warning may come
    std::optional<EndGameType> _lastEndGameType;
    List<Asset<tess::EndGameStats>> _egs;
};

}
