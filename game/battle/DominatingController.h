#pragma once

#include "game/battle/TeamControllerBase.h"

namespace tess {

class DominatingPointScript;

// Red and blue fight for the points of the map. Every 5 seconds, each point gives one point of score to its owner.
class DominatingController : public TeamControllerBase {
    COMPONENT(DominatingController, TeamControllerBase)

public:
    static constexpr int WINSCORE = 300;
    int enoughPoints() const override { return WINSCORE; }

    void Initialize() override;
    void EnterGame(int team) override;
    bool canScore(int team) const override;
    bool waitsForMaster() const override;
    void tellMissed(NetworkPlayer& player) override;

protected:
    void update() override;

private:
    void scorePoints();
    void tellPoints();

    List<Ref<DominatingPointScript>> dpss;    // by index
    float dominatingScoreLastTime = 0, dominatingScoreDeltaTime = 5;
    int seenScore_ = 0;    // of both sides
    float scoredAt_ = 0;
    std::vector<int> toldOwners_;
    int toldPoint_ = -1;
};

}
