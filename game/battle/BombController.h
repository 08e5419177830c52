#pragma once

#include "engine/base/Allowance.h"
#include "game/battle/TeamControllerBase.h"
#include "game/weapons/ArmedPawn.h"

namespace tess {

class BombScript;

// Red carries a bomb to one of the map's sites, and blue prevents it. A round ends by the explosion, by disarming, by time,
// or when a side has no living players. The master judges. Each client finds out by itself where the bomb is.
class BombController : public TeamControllerBase {
    COMPONENT(BombController, TeamControllerBase)

public:
    static constexpr int BOMB_ID = ArmedPawn::bomb, WINSCORE = 10;
    enum class BombProcess { start, game };    // start: no player has the bomb yet

    void Initialize() override;
    bool canPlant(Vector3 position) const;
    bool isSite(Vector3 position, float slack = 0) const;                                        // slack in metres
    static bool carriesBomb(const PlayerScript& avatar);                                         // as its player tells
    static bool mayHaveBomb(const PlayerScript& avatar, const BombScript* besides = nullptr);    // as the others can tell
    static void noteBearer(const PlayerScript& avatar);    // the master tells all members who has got the bomb
    static bool canDisarm(const BombScript& bomb, const PlayerScript& avatar);
    void PlayerSpawned(PlayerScript& avatar) override;
    bool DropStuff(PlayerScript& avatar, const std::map<int, int>& weaponPickup) override;
    bool letsReturn() const override { return false; }
    bool waitsForMaster() const override;
    bool masterBeginsLives() const override;
    bool mayRestart() override;
    bool takeScore(int team) override;
    Comeback comebackOf(bool wasDead) const override;
    void becameMaster() override;
    int enoughPoints() const override { return WINSCORE; }
    std::string reasonOfRoundEnd(int how) const override;

    // Called by the bomb on every client
    void BombPlanted();
    void BombDisarm();
    void BombExplode();
    void bombTaken(bool isDisputed);    // it is gone, and this client has seen no reason

protected:
    void update() override;
    Routine _EndRoundAndRestart() override;

private:
    void keepOneBomb();
    void tellBurden() const;
    void judge();
    void giveBomb();
    bool isBombGone() const;
    void watchRound();
    bool hasWon(int team) const;
    void endRound(int how);    // a RoundEnd
    void RespawnAll();
    bool isDecided() const;

    Ref<BombScript> bomb(bool planted) const;
    Ref<PlayerScript> carrier() const;
    void showClock() const;
    void tellOrders();
    void give(const std::vector<Vector3>& places, const std::string& order);

    List<Ref<Object>> bombPlant;
    BombProcess process = BombProcess::start;
    int _bombPlantedCnt = 0;
    int round_ = 0;           // the last round in which this client has played
    float bombSeenAt_ = 0;    // 0: not in this round
    float layAt_ = -100;      // when an unplanted bomb has last lain on the ground, before this player took it
    float aloneUntil_ = 0, bothStoodAt_ = 0, begunAt_ = 0;
    Allowance scores_{1 / 5.0, 2};      // a point for each round, of which a stalled line may bring two at once
    Allowance doubts_{1 / 180.0, 1};    // rounds that end for a reason which this client hasn't seen
    Allowance disputes_{1 / 180.0, 1};
    int thief_ = 0;    // the master who has taken a planted bomb away
    int master_ = 0;
    float masterSince_ = 0;
    std::string bombsEnd_;    // tells how the bomb has ended the round; empty when it has not
};

}
