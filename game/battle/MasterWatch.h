#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"

namespace tess {

// Notices a master who holds up the battle or keeps newcomers out, as a changed game could do, and tells the relay that this client
// waits for him. A master who keeps most members waiting loses his role. One of two members is no majority, so this client lets
// newcomers into a battle of two itself. It leaves any battle that goes on standing still, since accounts without a game can
// outnumber its players.
class MasterWatch : public Component, public RealtimeListener {
    COMPONENT(MasterWatch, Component)

public:
    float patience = 20;    // seconds; longer than any stall of an honest master's line

protected:
    void created() override;
    void update() override;
    void destroyed() override;
    void masterSwitched(NetworkPlayer& master) override;

private:
    static bool isMapReplaced();
    bool isClosedEarly() const;
    void letNewcomersIn() const;
    bool isLost() const;
    void MonsterOutlivesHits() { hitsIgnoredAt_ = realTime(); }
    void VehicleIsWrecked() { wreckedAt_ = realTime(); }
    // On the clock of realTime()
    float enteredAt_ = 0, stuckSince_ = 0, wrongedSince_ = 0;
    float hitsIgnoredAt_ = -10, wreckedAt_ = -10;
    bool tellsWaiting_ = false;
    int places_ = 0;    // in the room, as this client found it
};

}
