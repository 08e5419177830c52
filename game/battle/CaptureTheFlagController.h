#pragma once

#include "game/battle/TeamControllerBase.h"

namespace tess {

class FlagScript;

// Each side takes the other side's flag and brings it to its own base, until the time is over.
class CaptureTheFlagController : public TeamControllerBase {
    COMPONENT(CaptureTheFlagController, TeamControllerBase)

public:
    void Initialize() override;
    void BeginGame() override;
    void tellMissed(NetworkPlayer& player) override;
    void FlagCaptured(int player, int team, int loser);
    bool takeScore(int) override { return false; }    // only captured flags are points
    bool mayCarry(int flag, int player) const override;
    bool mayReturn(int flag, int player) const override;
    bool mayDrop(int flag) override;
    bool waitsForMaster() const override;

protected:
    void update() override;

private:
    struct Seen {
        int state = 0, carrier = 0;
        bool operator==(const Seen&) const = default;
    };
    void tellFlags();
    void tellChange(const FlagScript& flag) const;
    void markPlaces() const;
    void tellOrder();

    List<Ref<FlagScript>> flags;    // by team
    std::vector<Seen> seen_;
};

}
