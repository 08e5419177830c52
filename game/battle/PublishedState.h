#pragma once

#include "engine/base/Value.h"

namespace tess {

// The state of a game type whose rounds the master runs. It is stored in the room's properties, so that all other members
// can follow it and a new master can continue.
class PublishedState {
public:
    // The keys of the room's properties.
    PublishedState(std::string stateKey, std::string endKey) : stateKey_(std::move(stateKey)), endKey_(std::move(endKey)) {}

    // Called by the master. `state` is 0 to 7. The properties of `more` change in the same write.
    void publish(int state, float seconds, int winner = none, Table more = {});
    bool read(const Table& room);    // called by all members, at the start and after each change; true for a new state

    static constexpr int none = -1;
    int state() const { return state_; }      // `none` before the first state
    int winner() const { return winner_; }    // only one bit travels, so "no winner" reads as team 1 on other clients
    float secondsLeft() const;                // below 0 when the state should have ended

private:
    std::string stateKey_, endKey_;
    int state_ = none, winner_ = none;
    double end_ = 0;    // on the room's clock
};

}
