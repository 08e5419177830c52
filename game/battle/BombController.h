#pragma once

#include "game/battle/TeamControllerBase.h"
#include "game/weapons/ArmedPawn.h"

namespace tess {

class BombScript;

// Red carries a bomb to one of the map's sites, blue stops them. A round ends when the bomb goes off or is disarmed, when a side
// has nobody left, or by time. The master judges; all clients find out for themselves where the bomb is.
class BombController : public TeamControllerBase {
    COMPONENT(BombController, TeamControllerBase)

public:
    static constexpr int BOMB_ID = ArmedPawn::bomb, WINSCORE = 10;
    enum class BombProcess { start, game };    // start: nobody has got the bomb yet

    void Initialize() override;
    bool canPlant(Vector3 position) const;
    static bool canDisarm(const BombScript& bomb, const PlayerScript& avatar);
    bool DropStuff(PlayerScript& avatar, const std::map<int, int>& weaponPickup) override;
    Comeback comebackOf(bool wasDead) const override;
    void becameMaster() override;
    FinalCall finalCall() const override;

    // What the bomb tells, on every client
    void BombPlanted();
    void BombDisarm();
    void BombExplode();

protected:
    void update() override;
    Routine _EndRoundAndRestart() override;

private:
    void keepOneBomb();
    void tellBurden() const;
    void judge();
    void giveBomb();
    bool isBombGone();
    void endRound(int winner);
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
    int round_ = 0;    // in which this client has played last
    float bombSeenAt_ = 0, aloneUntil_ = 0;
    std::string toldOrder_;
};

}
