#pragma once

#include "engine/base/Value.h"

namespace tess {

// The state of a mode that the master runs, as it stands in the room: all others follow it, and the next master goes on
// from it.
class PublishedState {
public:
    // The keys of the room's properties.
    PublishedState(std::string stateKey, std::string endKey) : stateKey_(std::move(stateKey)), endKey_(std::move(endKey)) {}

    // By the master: a state from 0 to 7 that lasts so many seconds, and who has won. `more` changes with it, in one write.
    void publish(int state, float seconds, int winner = none, Table more = {});
    bool read(const Table& room);    // of everybody else, from roomChanged() and at the beginning; true for a new state

    static constexpr int none = -1;
    int state() const { return state_; }      // none before the first one
    int winner() const { return winner_; }    // those who read it take none for team 1
    float secondsLeft() const;                // below 0 when it should have ended

private:
    std::string stateKey_, endKey_;
    int state_ = none, winner_ = none;
    double end_ = 0;    // on the clock of the room
};

}
