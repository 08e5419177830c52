#pragma once

#include "game/battle/MissionBase.h"
#include "game/battle/PublishedState.h"

// What missions ask for. A goal that needs several numbers has them in the order in which they are told here.
namespace tess {

// Leads out of the map. So many monsters take the places of those that fall.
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

// The same within so many seconds, from the moment when all who want to come along are there.
class MissionExitInTime : public MissionReachTheExit {
    COMPONENT(MissionExitInTime, MissionReachTheExit)

public:
    void Initialize() override { syncStart = true; }
    bool monstersBeginCalm() const override { return false; }
    void BeginGame() override;
    void UpdateState(const Table& room) override { published_.read(room); }

protected:
    void update() override;
    void play() override;

private:
    enum State { waiting, running };
    void waitForPlayers();
    PublishedState published_{"s", "t"};
};

// The second number is the time in seconds, the third the kind of monster. Who lies dead at the end has lost.
class MissionHoldNSecond : public MissionBase {
    COMPONENT(MissionHoldNSecond, MissionBase)

public:
    void BeginGame() override;
    void PlayerDie() { playerDead = true; }
    void PlayerRespawn() { playerDead = false; }

protected:
    void play() override;

private:
    bool playerDead = false;
    float nextSpawn_ = 0;
};

// So many kills, so many monsters at a time, their kind, and their wave. What the player has helped to kill counts, too.
class MissionKillNMonsters : public MissionBase {
    COMPONENT(MissionKillNMonsters, MissionBase)

public:
    void BeginGame() override;
    void KilledMonster(const Ref<PlayerScript>& killer);

protected:
    void play() override;

private:
    int monsterKilled = 0;
    float nextSpawn = 0;
};

// So many kills, by all together, within so many seconds.
class MissionKillMonstersInTime : public MissionBase {
    COMPONENT(MissionKillMonstersInTime, MissionBase)

public:
    void BeginGame() override;
    void UpdateState(const Table& room) override;
    void KilledMonster(const Ref<PlayerScript>& killer);

protected:
    void play() override;

private:
    int monsterKilled = 0;
};

}
