#pragma once

#include "game/rules/BattleListener.h"

namespace tess {

class ArmedPawn;
struct CallInfo;

// A thing in the world that only one player can take. The first request in the order of the room wins.
class Loot : public BattleListener {
    COMPONENT(Loot, BattleListener)

public:
    void DestroObj();    // removes the loot for all players; only the master calls it

protected:
    explicit Loot(Name request = {}) : request_(request) {}    // the remote call _taken() of the derived class
    void ask(ArmedPawn& avatar);
    virtual void give(ArmedPawn& /*avatar*/) {}          // runs on the winner's client
    virtual void takenBy(const CallInfo& /*info*/) {}    // runs on all clients
    virtual bool isFor(const ArmedPawn& avatar) const;
    void _taken(const CallInfo& info);

private:
    bool mayTake(const CallInfo& info) const;

    Name request_;
    Ref<ArmedPawn> asker_;    // avatar of this client that has asked for the loot
    float askedAt_ = -10;
    bool isTaken_ = false;
};

}
