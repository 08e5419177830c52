#pragma once

#include "engine/base/List.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "game/catalogue/EndGameStats.h"
#include "game/core/gameTypes.h"
#include "game/referee/Recount.h"
#include "game/rules/Arms.h"
#include "game/rules/BonusCounters.h"
#include "game/rules/GameTypeConfigObject.h"
#include "game/rules/PlayersTable.h"
#include "game/rules/RoundRecord.h"

#include <map>

namespace tess {

class GameTypeControllerBase;
class NetworkObjectScript;
class TouchController;

// A thing that a killed pawn may leave behind.
struct DropBonus {
    std::string name;         // name of a networked template
    float probability = 0;    // chance that a drawn bonus appears
    bool isAmmo = false;      // not dropped in game types where a reload costs nothing
    static void describe(Describe<DropBonus>& bonus);
};

// The running battle, as all other classes see it. BattleControllerScript runs it.
class Battle : public Component, public PlayersTable {
    COMPONENT(Battle, Component)

public:
    enum class GameProcess { start, game, restart, end, exit };
    GameProcess gameProcess = GameProcess::start;
    GameType gameType = GameType::none;
    GameMode gameMode = GameMode::shooter;
    virtual Asset<GameTypeConfigObject> getGameTypeConfig() const { return {}; }    // empty when the type has none
    Ref<GameTypeControllerBase> gameTypeController;                                 // rules() works without a battle, too
    Ref<NetworkObjectScript> NO;
    Ref<Object> tutorialGO;           // empty outside the tutorial
    float gravity = -15;              // of avatars
    float damegeDelay = 3;            // seconds after a spawn without damage
    float updatePlayerTimeout = 4;    // seconds without news until an avatar counts as lost

    // The player's view of the battle
    Ref<Object> battleCamera;    // shows the map while the player has no avatar
    Ref<TouchController> tc;
    bool isChatting = false;    // the player types a line, so keys are letters
    bool isWaiting = false;     // the player came too late for this round and waits for the next one
    List<Color> teamColor;
    Color logColor;

    // Things that the battle leaves on the map
    Asset<Template> pointsText, reviveMarker;
    List<DropBonus> dropBonus;
    void ShowText(Vector3 place, const std::string& text) const;    // the text rises from this place
    void drop(Vector3 place) const;                                 // drops one of the bonuses, or nothing

    // Times, on the clock of realTime()
    float gameStartTime = 0;
    int gameEndTime = 0;
    float clockRestartedAt = 0;
    void restartClock();                      // the battle gets its full time again
    void MissionSetParams(float goneTime);    // sets the clock to so many seconds after the start
    bool isTimeOver() const;
    int longestTime() const;    // the most seconds that can be left
    void showTimer() const;     // call in each frame while the timer should show

    // This client's avatar; empty for a spectator.
    Ref<PlayerScript> ps;
    virtual int playerId() const { return -1; }    // network id of the avatar; −1 without one
    virtual bool isSpectator() const { return false; }
    virtual int ownPoints() const { return 0; }
    BonusCounters bonusCounters;
    virtual Ref<PlayerScript> CreatePlayer(Vector3 /*position*/, Quaternion /*rotation*/) { return {}; }

    // Players and teams
    List<int> teamScore = List<int>(4);
    void score(int team);    // one point
    float scoredAt = -10;    // time of the last point, on the clock of realTime()
    virtual void RefreshPlayersTable() {}
    virtual void PlayerSpawned(PlayerScript&) {}
    virtual void SyncBot(const Ref<NetworkPlayer>& /*bot*/, bool /*isMine*/) {}
    virtual void DropBot(const Ref<NetworkPlayer>& /*bot*/, bool /*isMine*/) {}
    bool secondaryMaster = false;    // this client counts votes beside the master

    virtual void ShowNames(bool /*show*/) {}
    void ShowFrag(const Ref<PlayerScript>& killer, const Ref<PlayerScript>& victim, int weaponType) const;
    virtual void LaggerInfo() {}    // tells the player that his connection is slow
    static bool IsNormPing(float milliseconds);

    // True while the client tries to get back into the room after a lost connection.
    bool isReconnecting = false;
    // The avatars that this client runs, by the nickname of their player. A lost connection removes the avatars, and after the
    // reconnect they go on from here.
    struct Life {
        Vector3 place{0};
        bool isOver = false, isWatching = false;    // a watching avatar waits for the next round
        RoundRecord record{};
        Death lastDeath{};
        int team = -1;
        Arms arms{};
    };
    std::map<std::string, Life> lastLives;

    // The latest avatar of each other member, by his number.
    struct Other {
        int id = 0, team = -1;
        bool isDead = false;
        RoundRecord record{};
    };
    std::map<int, Other> others;

    Recount recount;

    std::string endGameTitle;    // the winner, in the words of the rules
    virtual void EndGame(EndGameType /*how*/, bool /*sendParams*/) {}
    virtual void Revive() {}      // revives this client's avatar, even if the rules let the dead stay dead
    virtual void ExitGame() {}    // leaves the room for the menu, but not while the client reconnects
    void ExitToMainMenu() { EndGame(EndGameType::exit, false); }

protected:
    int _gameMaxTime = 600;    // seconds
};

}
