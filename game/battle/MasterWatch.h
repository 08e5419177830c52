#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"

namespace tess {

// Notices a master who holds up the battle, as a changed game could do, and tells the relay that this client waits for him. A
// master who keeps most members waiting loses his role. One of two members is no majority, so this client leaves a battle of two that
// doesn't begin.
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
    bool neverBegins() const;
    void MonsterOutlivesHits() { hitsIgnoredAt_ = realTime(); }
    float enteredAt_ = 0, stuckSince_ = 0, hitsIgnoredAt_ = -10;    // on the clock of realTime()
    bool tellsWaiting_ = false;
};

}
