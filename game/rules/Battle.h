#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "game/catalogue/EndGameStats.h"
#include "game/core/gameTypes.h"
#include "game/rules/BonusCounters.h"
#include "game/rules/GameTypeConfigObject.h"
#include "game/rules/PlayersTable.h"
#include "game/rules/RoundRecord.h"

#include <optional>

namespace tess {

class GameTypeControllerBase;
class NetworkObjectScript;
class TouchController;

// What the fallen may leave behind.
struct DropBonus {
    std::string name;         // of a networked template
    float probability = 0;    // once it has been drawn
    bool isAmmo = false;      // of no use where a reload costs none
    static void describe(Describe<DropBonus>& bonus);
};

// The running battle as everything in it sees it. BattleControllerScript runs it.
class Battle : public Component, public PlayersTable {
    COMPONENT(Battle, Component)

public:
    enum class GameProcess { start, game, restart, end, exit };
    GameProcess gameProcess = GameProcess::start;
    GameType gameType = GameType::none;
    GameMode gameMode = GameMode::shooter;
    virtual Asset<GameTypeConfigObject> getGameTypeConfig() const { return {}; }    // none where the type has none
    Ref<GameTypeControllerBase> gameTypeController;    // `rules()` answers without a battle, too
    Ref<NetworkObjectScript> NO;
    Ref<Object> tutorialGO;           // none outside the tutorial
    float gravity = -15;              // of avatars
    float damegeDelay = 3;            // seconds after a spawn without damage
    float updatePlayerTimeout = 4;    // seconds without news before an avatar counts as gone

    // What the player sees of it
    Ref<Object> battleCamera;    // shows the place while nobody plays
    Ref<TouchController> tc;
    bool isChatting = false;    // the player types a line: keys are letters
    bool isWaiting = false;     // for the next round, having come too late for this one
    List<Color> teamColor;
    Color logColor;

    // What it leaves on the map
    Asset<Template> pointsText, reviveMarker;
    List<DropBonus> dropBonus;
    void ShowText(Vector3 place, const std::string& text) const;    // rises from there
    void drop(Vector3 place) const;                                 // one of the bonuses, or nothing

    // Time, on the clock of realTime()
    float gameStartTime = 0;
    int gameEndTime = 0;
    void restartClock();                      // the battle has all its time again
    void MissionSetParams(float goneTime);    // so many seconds have gone
    bool isTimeOver() const;
    int longestTime() const;    // that may be left
    void showTimer() const;    // for as long as it is said again in each frame

    // The own avatar; none for a spectator
    Ref<PlayerScript> ps;
    virtual int playerId() const { return -1; }    // its network id; −1 without one
    virtual bool isSpectator() const { return false; }
    virtual int ownPoints() const { return 0; }
    BonusCounters bonusCounters;
    virtual Ref<PlayerScript> CreatePlayer(Vector3 /*position*/, Quaternion /*rotation*/) { return {}; }

    // Who plays
    List<int> teamScore = List<int>(4);
    virtual void RefreshPlayersTable() {}
    virtual void PlayerSpawned(PlayerScript&) {}
    virtual void SyncBot(const Ref<NetworkPlayer>& /*bot*/, bool /*isMine*/) {}
    virtual void DropBot(const Ref<NetworkPlayer>& /*bot*/, bool /*isMine*/) {}
    bool secondaryMaster = false;    // this client counts votes beside the master

    virtual void ShowNames(bool /*show*/) {}
    void ShowFrag(const Ref<PlayerScript>& killer, const Ref<PlayerScript>& victim, int weaponType) const;
    virtual void LaggerInfo() {}    // the player learns that his connection is slow
    static bool IsNormPing(float milliseconds);

    // A lost connection is taken up again for as long as the room keeps the place.
    bool isReconnecting = false;
    struct Life {
        Vector3 place{0};
        bool isOver = false;
        RoundRecord record{};
    };
    std::optional<Life> lastLife;    // of the own avatar, while the connection is lost
    // How the own avatar has died last, in case a lost connection kept it from the others.
    struct Death {
        int killer = 0, killersTeam = -1;
        bool headshot = false;
        int16_t weaponType = 0, damage = 0;
    };
    Death lastDeath;

    std::string endGameTitle;    // who has won, as the rules tell it
    virtual void EndGame(EndGameType /*how*/, bool /*sendParams*/) {}
    virtual void Revive() {}      // the own avatar, also where the dead stay dead
    virtual void ExitGame() {}    // leaves the room, for the menu; not while a lost connection is being taken up
    void ExitToMainMenu() { EndGame(EndGameType::exit, false); }

protected:
    int _gameMaxTime = 600;    // seconds
};

}
