#pragma once

#include "game/rules/BattleListener.h"

namespace tess {

class ArmedPawn;
struct CallInfo;

// What lies about for a single one. It belongs to whoever asks for it first, in the order of the room, which all members share.
class Loot : public BattleListener {
    COMPONENT(Loot, BattleListener)

public:
    void DestroObj();    // for everybody, by the master

protected:
    explicit Loot(Name request = {}) : request_(request) {}    // the remote call _taken() of the derived class
    void ask(ArmedPawn& avatar);
    virtual void give(ArmedPawn& /*avatar*/) {}    // on the client that plays him, once it is his
    void _taken(const CallInfo& info);

private:
    bool mayTake(const CallInfo& info) const;

    Name request_;
    Ref<ArmedPawn> asker_;    // of this client
    float askedAt_ = -10;
    bool isTaken_ = false;
};

}
