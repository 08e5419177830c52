#pragma once

#include "game/battle/EscapeConfigLocal.h"
#include "game/battle/TeamControllerBase.h"
#include "game/battle/weaponsOnMap.h"
#include "game/referee/PublishedState.h"

namespace tess {

// Humans fight their way through the sections of a map to the exit; the gates open one after the other. Dead humans come
// back as zombies. The battle ends by time, or when no humans are left.
class EscapeController : public TeamControllerBase {
    COMPONENT(EscapeController, TeamControllerBase)

public:
    enum State { preparation, play, over };

    void Initialize() override;
    void BeginGame() override;
    void UpdateState(const Table& room) override;
    void becameMaster() override;
    bool mayOpen(const Object& way) const override;
    bool isAtExit(Pawn& leaving) const override;
    bool takesMonster(const std::string& kind) const override;
    size_t monsterLimit() const override { return 10; }
    SpawnPlace placeFor(int team) const override;
    bool returnsByItself() const override;
    bool waitsForMaster() const override;
    bool masterIsQuick() const override { return true; }
    std::string ownResult() const override;
    int leadingSide() const override { return published_.winner(); }

protected:
    void update() override;

private:
    void turnTheDead() const;
    void decide();
    PublishedState::Rule ruleOf(int next, float seconds) const;
    float secondsPlayed() const;    // below 0 during the preparation
    int sectionAt(float played) const;
    void openGates();
    void layOutWeapons() const;
    bool lacksWeapons() const;
    void sendMonsters();
    void tellOrders();
    static std::vector<Vector3> weaponsFor(const PlayerScript& avatar);
    void end();

    PublishedState published_{"s", "t"};
    Ref<EscapeConfigLocal> LocalConfig;
    int curentCheckPoint = 0;
    FoundGuns guns_;
    float nextMonster_ = 0, peopleSeenAt_ = 0;
};

}
