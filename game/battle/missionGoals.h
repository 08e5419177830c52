#pragma once

#include "game/battle/MissionBase.h"
#include "game/referee/PublishedState.h"
#include "game/rules/Pawn.h"

// The goals of missions. MissionDesc::config holds each goal's numbers, in the order of its comment.
namespace tess {

// Goal: reach the exit. config[0]: how many killed monsters are replaced.
class MissionReachTheExit : public MissionBase {
    COMPONENT(MissionReachTheExit, MissionBase)

public:
    void BeginGame() override;
    void exitReached(Pawn& user) override;
    bool monstersBeginCalm() const override { return true; }
    void FoundItem();

protected:
    void play() override;

private:
    int frags = 0;
};

// Goal: reach the exit in time. config[1]: seconds from the common start of all players.
class MissionExitInTime : public MissionReachTheExit {
    COMPONENT(MissionExitInTime, MissionReachTheExit)

public:
    void Initialize() override { syncStart = true; }
    bool monstersBeginCalm() const override { return false; }
    void BeginGame() override;
    void UpdateState(const Table& room) override;
    bool waitsForMaster() const override;
    void becameMaster() override { published_.confirm({}); }

protected:
    void update() override;
    void play() override;

private:
    enum State { waiting, running };
    void waitForPlayers();
    PublishedState published_{"s", "t"};
};

// Goal: survive. config[1]: seconds; config[2]: kind of monster. A player who is dead at the end has lost.
class MissionHoldNSecond : public MissionBase {
    COMPONENT(MissionHoldNSecond, MissionBase)

public:
    void BeginGame() override;
    void PlayerDie() { playerDead = true; }
    void PlayerRespawn() { playerDead = false; }
    // The monsters of this goal come in any number, and of the kinds that its numbers name.
    bool takesMonster(const std::string& kind) const override { return GameTypeControllerBase::takesMonster(kind); }

protected:
    void play() override;

private:
    bool playerDead = false;
    float nextSpawn_ = 0;
};

// Goal: kill monsters. config: kills, monsters at the same time, their kind, and their wave. Help with a kill counts, too.
class MissionKillNMonsters : public MissionBase {
    COMPONENT(MissionKillNMonsters, MissionBase)

public:
    void BeginGame() override;
    void KilledMonster(const Ref<PlayerScript>& killer);
    bool waitsForMaster() const override { return Pawn::livingMonsters().empty(); }
    // The monsters of this goal come in any number, and of the kinds that its numbers name.
    bool takesMonster(const std::string& kind) const override { return GameTypeControllerBase::takesMonster(kind); }

protected:
    void play() override;

private:
    int monsterKilled = 0;
    float nextSpawn = 0;
};

// Goal: kill monsters in time. config: kills of all players together, seconds.
class MissionKillMonstersInTime : public MissionBase {
    COMPONENT(MissionKillMonstersInTime, MissionBase)

public:
    void BeginGame() override;
    void UpdateState(const Table& room) override;
    void KilledMonster(const Ref<PlayerScript>& killer);
    void MonsterDead();
    bool waitsForMaster() const override { return Pawn::livingMonsters().empty(); }

protected:
    void play() override;

private:
    int monsterKilled = 0;
    bool isKilled_ = false;    // a player has killed the monster that dies now
    Ref<NetworkRoom> room_;    // in which this client has read the number of kills
};

}
