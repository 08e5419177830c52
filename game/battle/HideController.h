#pragma once

#include "game/battle/TeamControllerBase.h"
#include "game/battle/weaponsOnMap.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/MapTable.h"
#include "game/referee/PublishedState.h"
#include "game/rules/HideConfigObject.h"
#include "game/rules/PlayersTable.h"

#include <set>

namespace tess {

class BattleControllerScript;
class Intermission;
class LukeExit;

// The infection. Some players turn into zombies, and the others hide, fight and flee. A round ends by time, by an escape
// through a hatch, or when a side is gone. The room stays together for many rounds, and changes its map after a while. The
// master's decisions are in the room's properties, so a new master can continue.
class HideController : public TeamControllerBase {
    COMPONENT(HideController, TeamControllerBase)

public:
    enum HideState { delayBefore = 0, spawnAndMutate = 1, playRoundTillEnd = 2, end = 3, restart = 5, nextMap = 6 };
    int state() const { return published_.state(); }
    int winner() const { return published_.winner(); }
    bool isRunning() const { return state() == playRoundTillEnd; }
    bool isOver() const { return state() >= end; }

    const HideConfigObject& config() const;
    enum RoundEvent { standard, superZombie, superHuman };
    int eventNum() const override { return _eventNum; }
    const HideConfigObject::Ivents& event() const;
    int GetCountZombies() const { return count_.living[0]; }    // as of this frame
    int countPeople() const { return count_.living[1]; }

    void Initialize() override;
    void BeginGame() override;
    void UpdateState(const Table& room) override;
    bool mayOpen(const Object& way) const override;
    bool mayResetMap() const override { return isOver(); }
    bool takeScore(int team) override;
    void SetCountFinishSession(int voter, int winner);    // a member votes for the end of the round

    Ref<LukeExit> openHatch() const;    // the last human's way out

    bool countsShots() const override;
    bool choosesZombies() const override {
        return state() == spawnAndMutate && published_.secondsLeft() < PublishedState::lateness;
    }
    bool mayMoveOn() const override { return state() == nextMap; }
    bool mayClose() const override { return state() == nextMap || startedAt_ == 0; }
    bool takesBots() const override { return state() == delayBefore || state() == spawnAndMutate; }
    float healthFactor(int team) const override;
    const WeaponParamsObj* bossWeapon() const override {
        return _eventNum == superHuman ? config().SuperWeapon.get() : nullptr;
    }
    std::optional<int> teamOfNextLife(const Pawn& dead) const override;
    bool letsReturn() const override { return isRunning() && event().canRespawn; }
    void cameBack(PlayerScript& avatar) override;
    void PlayerSpawned(PlayerScript& avatar) override;
    bool waitsForMaster() const override;
    bool masterIsQuick() const override { return true; }
    void becameMaster() override;
    void settleMissedRound() override;

protected:
    void update() override;

private:
    BattleControllerScript& battle() const;

    // All clients: reactions to changes of the room
    PublishedState::Rule ruleOf(int next, float seconds) const;
    static float pauseAfterRound();
    bool mayEnd() const;
    bool hasZombie() const;
    int eventFor(int people) const;    // of this round; the dice are the same for all members
    int eventIn(const Table& room) const;
    bool lacksWeapons() const { return (state() == spawnAndMutate || isRunning()) && guns_.areMissing(); }
    void joinLate();
    void newRound();
    void endRound();
    void settle(int winner);
    Routine Co_reload();
    void watchForEnd();
    void markHatch();

    // Master: decisions
    void decide();
    void beginRound();
    void waitForPlayers();
    void mutate();
    void StandartIvent();
    void SetSuper(int teamSuper, int team);
    int GetKey();
    int anyLiving() const;
    std::map<int32_t, int32_t> countedRounds() const;
    void judge();
    int winnerNow() const;
    bool hasEnded() const;
    bool isAwaited(int side) const;
    bool waitsForLast() const { return isAwaited(0) || isAwaited(1); }
    bool mayOpenHatch() const;
    void OpenLuke();
    void finish(int winner);
    void afterRound();
    void noteStart(const Table& room);
    bool hasPlayedLong(float lateness = 0) const;
    MapId CheckNewMap() const;
    void moveOn();
    void SpawnRandom();
    void DestroyAmmoAndWeapon(bool ammo, bool weapons);

    void CMD_showinfo();
    void CMD_losewin(const List<std::string>& words);

    // Properties of the room: the last round that has ended, and the side that has won it
    static constexpr const char *endedKey = "ended", *winnerKey = "won";

    Ref<Intermission> pause_;
    PublishedState published_{"state", "timer"};
    PlayersTable::Count count_;
    std::map<int32_t, int32_t> counterInfected;    // rounds since the avatar was a zombie, by network id
    List<Ref<LukeExit>> Lukes;
    List<Ref<Object>> respWeapons;    // places for weapons and ammunition
    FoundGuns guns_;
    int _eventNum = 0;
    // The current round, the last one that was reported, and the last one that gave a side its point
    int round_ = 0, reported_ = 0, scored_ = 0;
    // Each hunt has a round. A changed master could skip the rounds whose dice he doesn't like; then the map has no more events.
    bool isRoundDue_ = true, skipsRounds_ = false;
    int calledOff_ = -1;    // the last round that this player has ended by a console command
    int startedAt_ = 0;     // the room's clock when play on this map began; 0 while the master loads the map
    bool plays_ = false, marksHatch_ = false;
    float nextCheck_ = 0, roundBeganAt_ = -100;
    float stuckSince_ = 0;
    float bothLivedAt_ = 0;              // game time when each side was last seen alive
    float sideGoneAt_ = -100;            // when one of them was last seen to be gone in a hunt
    float huntIsDueSince_ = 0;           // game time since which two players or more wait for it
    float metAt_ = 0;                    // when somebody else last played here, or nobody else was in the room
    std::set<int> countFinishSession;    // members who have voted
};

}
