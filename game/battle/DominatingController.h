#pragma once

#include "game/battle/TeamControllerBase.h"

namespace tess {

class DominatingPointScript;

// Red against blue for the points of the map: each one that a side holds is worth a point of score every 5 seconds.
class DominatingController : public TeamControllerBase {
    COMPONENT(DominatingController, TeamControllerBase)

public:
    static constexpr int WINSCORE = 300;

    void Initialize() override;
    void tellMissed(NetworkPlayer& player) override;

protected:
    void update() override;

private:
    void scorePoints();
    void tellPoints();

    List<Ref<DominatingPointScript>> dpss;    // by index
    float dominatingScoreLastTime = 0, dominatingScoreDeltaTime = 5;
    std::vector<int> toldOwners_;
    int toldPoint_ = -1;
};

}
