#pragma once

#include "game/battle/PublishedState.h"
#include "game/battle/TeamControllerBase.h"
#include "game/core/MapTable.h"
#include "game/rules/HideConfigObject.h"
#include "game/rules/PlayersTable.h"

#include <set>

namespace tess {

class BattleControllerScript;
class LukeExit;

// The infection: some turn into zombies, the others hide, fight and flee until the time is up, a hatch has let the last one
// out, or one side is gone. The room stays together from round to round, and moves on to another map after a while. All
// that the master decides stands in the room's properties, so the next master goes on with it.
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
    bool allowsExit() const override;
    void SetCountFinishSession(int voter, int winner);    // somebody thinks that the round should have ended

    bool countsShots() const override;
    bool takesBots() const override { return state() == delayBefore || state() == spawnAndMutate; }
    float healthFactor(int team) const override;
    const WeaponParamsObj* bossWeapon() const override { return config().SuperWeapon.get(); }
    std::optional<int> teamOfNextLife(const Pawn& dead) const override;
    FinalCall finalCall() const override;
    void cameBack(PlayerScript& avatar) override;

protected:
    void update() override;

private:
    BattleControllerScript& battle() const;

    // What everybody does when the room has news
    void joinLate();
    void newRound();
    void endRound();
    Routine Co_reload();
    void watchForEnd();

    // What the master decides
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
    bool mayOpenHatch() const;
    void OpenLuke();
    void finish(int winner);
    void afterRound();
    bool hasPlayedLong() const;
    MapId CheckNewMap() const;
    void moveOn();
    void SpawnRandom();
    void clearLoot();

    void CMD_showinfo();
    void CMD_losewin(const List<std::string>& words);

    PublishedState published_{"state", "timer"};
    PlayersTable::Count count_;
    std::map<int32_t, int32_t> counterInfected;    // rounds since it was a zombie, by the avatar's network id
    List<Ref<LukeExit>> Lukes;
    List<Ref<Object>> respWeapons;    // where weapons and ammunition lie
    int _eventNum = 0;
    int round_ = 0, reported_ = 0;    // counts those of the room; the last one whose result was told
    bool plays_ = false;
    float nextCheck_ = 0;
    float stuckSince_ = 0;
    std::set<int> countFinishSession;    // who has voted
};

}
