#pragma once

#include "engine/base/Allowance.h"
#include "game/battle/TeamControllerBase.h"

#include <array>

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
    bool takeScore(int team) override;
    bool mayHold(int point, int team) const override;
    bool waitsForMaster() const override;
    void tellMissed(NetworkPlayer& player) override;

protected:
    void update() override;

private:
    size_t pointsOf(int team) const;
    void scorePoints();
    void tellPoints();

    List<Ref<DominatingPointScript>> dpss;    // by index
    float dominatingScoreLastTime = 0, dominatingScoreDeltaTime = 5;
    int seenScore_ = 0;    // of both sides
    float scoredAt_ = 0;
    // How often the master may give red and blue a point for each one that they hold: once in 5 seconds, or a little sooner. After
    // a stall, some times come together.
    std::array<Allowance, 2> scores_{Allowance(1 / 4.8, 4), Allowance(1 / 4.8, 4)};
    std::vector<int> toldOwners_;
    int toldPoint_ = -1;
};

}
