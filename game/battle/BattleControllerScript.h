#pragma once

#include "engine/base/List.h"
#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "game/battle/roundReport.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeConfigObject.h"

#include <set>
#include <string>

namespace tess {

class Bots;
class Reconnection;
class Spectator;

// The settings of one game type.
struct GameTypeConfig {
    GameType gametype = GameType::none;
    float damegeDelay = 3;                 // seconds after a spawn without damage
    int gameMaxTime = 600;                 // seconds
    Asset<GameTypeConfigObject> config;    // settings that only this type has
    static void describe(Describe<GameTypeConfig>& config);
};

// Runs a battle from the loaded map to the exit. It waits for the room, adds the rules of the game type, creates this
// client's avatar, and keeps the table of players.
class BattleControllerScript : public Battle, public RealtimeListener {
    COMPONENT(BattleControllerScript, Battle)

public:
    // Set by the scene
    List<GameTypeConfig> gameTypeConfig;
    Asset<Template> spectatorTemplate;
    // In the order of roundResult::Worth
    List<float> KOOFICIENTBONUSESCALCULATE{5, 10, 15, 5, 0.05f, 0.02f, 20, 0.5f, 1};

    Asset<GameTypeConfigObject> getGameTypeConfig() const override;
    Ref<PlayerScript> CreatePlayer(Vector3 position, Quaternion rotation) override;
    void EnterGame();
    bool isSpectator() const override;
    int playerId() const override;
    int ownPoints() const override;

    // Players and bots
    void RebuildPlayersTable(bool always);
    void RefreshPlayersTable() override;
    Ref<PlayerScript> FindPlayerByPP(const Ref<NetworkPlayer>& player);
    void PlayerSpawned(PlayerScript& avatar) override;
    void SyncBot(const Ref<NetworkPlayer>& bot, bool isMine) override;    // `bot`: a player without a client of his own
    void DropBot(const Ref<NetworkPlayer>& bot, bool isMine) override;
    Ref<PlayerScript> SpawnBot(int team);
    std::vector<Ref<PlayerScript>> ownAvatars() const;    // the player's and those of the bots that this client runs

    void ShowNames(bool show) override;
    void LaggerInfo() override;

    void EndGame(EndGameType how, bool sendParams) override;
    void ExitGame() override;
    void LoadMainMenu();
    void Revive() override;

    Asset<EndGameStats> CalcGameStats(EndGameType how, bool calcFinal, bool calcBonus);    // the own avatar's earnings
    List<BonusLine> sumBonuses;                                                            // those of the last earnings

protected:
    void created() override;
    void start() override;
    void update() override;
    void paused(bool on) override;
    void destroyed() override;

    void playerJoined(NetworkPlayer& player) override;
    void playerLeft(NetworkPlayer& player) override;
    void masterSwitched(NetworkPlayer& master) override;
    void playerChanged(NetworkPlayer& player, const Table& changes) override;
    void roomChanged(const Table& changes, const Ref<NetworkPlayer>& writer) override;

private:
    bool showResults(EndGameType how);
    bool isInert() const;    // true for a copy of the controller that a scene contains
    bool isPrepared();
    void BeginGame();
    void placeBattleCamera();
    void CancelPending();
    bool makeHub();
    void giveUp(const std::string& why);
    void closeRoom();
    bool attachRules();
    void enterAtOnce();
    void goOn();
    void AskForRecords();
    void PlayerBanned(const std::string& userId);
    Routine SyncPlayer();
    bool isDoubled() const;
    void announce(const NetworkPlayer& player, const std::string& what);

    Ref<Bots> bots_;
    Ref<Reconnection> reconnection_;
    bool isLoadingWorldChanges = false;
    bool isTidy_ = false, isPrepared_ = false;    // steps behind the loading screen
    GameProcess loggedProcess_ = GameProcess::start;
    float lastCountPlayersTime = 0;
    std::set<std::string> knownBots_;    // nicknames of bots whose coming or going is no news
    Ref<Spectator> _spectator;
    float _laggerInfo = 0;    // time of the next warning
    std::optional<EndGameType> _lastEndGameType;
    float beganAt_ = 0;    // when this client entered the battle
};

}
