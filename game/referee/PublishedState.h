#pragma once

#include "engine/base/Value.h"
#include "engine/net/NetworkRoom.h"
#include "game/referee/delays.h"

#include <functional>
#include <optional>

namespace tess {

// The state of a game type whose rounds the master runs. It is stored in the room's properties, so that all other members
// can follow it and a new master can continue.
class PublishedState {
public:
    // The keys of the room's properties. With `leftKey`, the room has the time of the write under `endKey`, and the seconds from
    // then until the end under `leftKey`, but no winner.
    PublishedState(std::string stateKey, std::string endKey, std::string leftKey = "")
        : stateKey_(std::move(stateKey)), endKey_(std::move(endKey)), leftKey_(std::move(leftKey)) {}

    // Called by the master. `state` is 0 to 7. The properties of `more` change in the same write.
    void publish(int state, float seconds, int winner = none, Table more = {});

    // Called by all members, at the start and after each change; true for a new state. A changed master can publish anything, so
    // the rules tell how long a state lasts at most, and whether it can follow now. `seconds` tells how much later it ends than
    // the present state. While a state is refused, the members wait for another master.
    struct Rule {
        float longest = 0;    // seconds
        bool canFollow = true;
    };
    using RuleOf = std::function<Rule(int next, float seconds)>;
    bool read(const Table& room, const RuleOf& ruleOf);
    int stateIn(const Table& room) const;    // as the master has written it, before read() judges it
    bool isRefused() const { return refusedSince_.has_value(); }
    bool isBack() const { return isBack_; }    // the last read() was the first one since this client entered the room
    void confirm(Table more);                  // called by a new master: replaces a state that this client has refused

    static constexpr float lateness = static_cast<float>(delays::roundTrip);    // a state may come that much too early

    static constexpr int none = -1;
    int state() const { return state_; }      // `none` before the first state
    int winner() const { return winner_; }    // only one bit travels, so "no winner" reads as team 1 on other clients
    float secondsLeft() const;                // below 0 when the state should have ended

private:
    double endIn(const Table& room) const;

    std::string stateKey_, endKey_, leftKey_;
    int state_ = none, winner_ = none;
    double end_ = 0;    // on the room's clock
    std::optional<float> refusedSince_;
    Ref<NetworkRoom> room_;    // another one after a reconnect
    bool isBack_ = false;
};

}
