#pragma once

#include "game/rules/Pawn.h"
#include "game/world/MapTrigger.h"

namespace tess {

// Fires when the own avatar stands in the trigger or uses it, and switches the targets of its wires. All clients see it
// fire.
class TriggerScript : public MapTrigger {
    COMPONENT(TriggerScript, MapTrigger)

public:
    void Activate(const Ref<Pawn>& user);
    void Command() { TriggerToggleLocal({}); }    // by a wire
    void ChangeItemState(int state);              // everywhere, after it has fired

protected:
    void start() override;
    void triggerStayed(Collider& other) override;

private:
    enum Condition { near = 1, press = 2 };
    bool firesFor(const Ref<Pawn>& user, Condition how) const;
    void TriggerToggleLocal(const Ref<Pawn>& user);
    int announcedState() const;
    void reachExit(const Ref<Pawn>& user) const;
    Routine play(Ref<WireScript> wire);

    float lastToggleTime_ = -1, createdAt_ = 0;
    Ref<Pawn> lastGOInTrigger_;    // the avatar that a teleport moves
};

}
