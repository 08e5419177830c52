#pragma once

#include "engine/base/List.h"
#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeConfigObject.h"

namespace tess {

class Spectator;
class Texture;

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
class BattleControllerScript : public Battle, public RealtimeListener {
    COMPONENT(BattleControllerScript, Battle)

public:
    // Of the scene
    List<GameTypeConfig> gameTypeConfig;
    Asset<Template> spectatorTemplate;
    Ref<Object> menu;
    Ref<Object> bestPlayerRoom;    // seen between the rounds of the infection
    // In the order of roundResult::Worth
    List<float> KOOFICIENTBONUSESCALCULATE{5, 10, 15, 5, 0.05f, 0.02f, 20, 0.5f, 1};

    Asset<GameTypeConfigObject> getGameTypeConfig() const override;
    Ref<PlayerScript> CreatePlayer(Vector3 position, Quaternion rotation) override;
    void EnterGame();
    bool isSpectator() const override;
    int playerId() const override;
    int ownPoints() const override;

    // Who plays
    void RebuildPlayersTable(bool always);
    void RefreshPlayersTable() override;
    Ref<PlayerScript> FindPlayerByPP(const Ref<NetworkPlayer>& player);
    void PlayerSpawned(PlayerScript& avatar) override;
    void SyncBot(const Ref<NetworkPlayer>& bot, bool isMine) override;    // a player with an avatar that a client runs
    void DropBot(const Ref<NetworkPlayer>& bot, bool isMine) override;
    Ref<PlayerScript> SpawnBot(int team);    // none without a list of names and characters

    void ShowNames(bool show) override;
    void LaggerInfo() override;

    void EndGame(EndGameType how, bool sendParams) override;
    void ExitGame() override;
    void LoadMainMenu();
    void Revive() override;

    // What a round was worth. The infection reports it after each one, the others never.
    Asset<tess::EndGameStats> CalcGameStats(EndGameType how, bool calcFinal, bool calcBonus);
    Asset<tess::EndGameStats> EndGameStats;    // of the last round
    EndGameType GetTheResult(int winner);
    void CalculatePlayerStat(int winner);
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
    void roomJoined() override;
    void joinFailed(wire::Reason reason) override;
    void playerJoined(NetworkPlayer& player) override;
    void playerLeft(NetworkPlayer& player) override;
    void masterSwitched(NetworkPlayer& master) override;
    void playerChanged(NetworkPlayer& player, const Table& changes) override;
    void roomChanged(const Table& changes, const Ref<NetworkPlayer>& writer) override;

private:
    bool showResults(EndGameType how);
    bool isInert() const;    // a copy of the controller that scenes may carry along
    void BeginGame();
    void placeBattleCamera();
    void CancelPending();
    bool makeHub();
    void giveUp(const std::string& why);
    void closeRoom();
    bool attachRules();
    void toggleMenu();
    void measureFrames();
    void FPSStats();
    void CMD_mastername();
    void CMD_gametime();
    void CMD_plist();
    void PlayerBanned(const std::string& userId);
    void CMD_kick(const List<std::string>& words);
    void CMD_ban(const List<std::string>& words);
    Routine SyncPlayer();
    Routine comeBack();
    bool isDoubled() const;
    void announce(const NetworkPlayer& player, const std::string& what) const;
    void sumRoundBonuses(EndGameType how);
    void report(const tess::EndGameStats& stats);
    std::vector<Ref<PlayerScript>> ownBots() const;    // that this client runs
    int mostBots() const;                              // that it may run
    Routine InvokeSpawnBot();
    std::string GetName();
    void takeName(const NetworkPlayer& player);
    void ReturnName(const NetworkPlayer& bot);

    bool isLoadingWorldChanges = false;
    GameProcess loggedProcess_ = GameProcess::start;
    int _reconnectCnt = 0;
    float lastCountPlayersTime = 0;
    Ref<Spectator> _spectator;
    std::vector<Ref<NetworkPlayer>> _bots;
    float _laggerInfo = 0;    // when the next warning may come
    std::optional<EndGameType> _lastEndGameType;
    std::optional<wire::Reason> whyLost_;    // the connection; none when nobody has ended it
    float beganAt_ = 0;                      // when this client entered the battle
};

}
