#include "game/referee/PublishedState.h"

#include "engine/base/Clock.h"
#include "engine/net/Realtime.h"

#include <algorithm>
#include <cmath>

namespace tess {

void PublishedState::publish(int state, float seconds, int winner, Table more) {
    end_ = realtime().time() + seconds;
    winner_ = winner;
    refusedSince_.reset();
    if (leftKey_.empty()) {
        more.set(stateKey_, state | ((winner << 3) & 8));
        more.set(endKey_, static_cast<int>(end_));
    } else {
        more.set(stateKey_, state);
        more.set(endKey_, realtime().time());
        more.set(leftKey_, seconds);
    }
    if (Ref<NetworkRoom> room = realtime().room()) room->set(more);    // read() sets state_ after this write
}

double PublishedState::endIn(const Table& room) const {
    const double now = realtime().time();
    if (leftKey_.empty()) return room[endKey_].as<int>(static_cast<int>(now));
    const double end = room[endKey_].as<double>(now) + room[leftKey_].as<float>(0);
    return std::isfinite(end) ? end : now;
}

int PublishedState::stateIn(const Table& room) const { return room[stateKey_].as<int>(0) & 7; }

// A returning client has missed states, so it believes the room.
bool PublishedState::read(const Table& room, const RuleOf& ruleOf) {
    constexpr float untilOutvoted = 30;    // seconds; a master who is still there then has the trust of most members
    if (!room.contains(stateKey_)) return false;
    const int next = stateIn(room);
    const bool isMaster = realtime().player().isMaster();
    isBack_ = room_ != realtime().room();
    if (isMaster && isRefused()) return false;    // until confirm()
    if (!isMaster && (isBack_ || next != state_)) {
        const double now = realtime().time(), end = endIn(room);
        const Rule rule = ruleOf(next, static_cast<float>(end - end_));
        if (!isBack_ && !rule.canFollow && realTime() < refusedSince_.value_or(realTime()) + untilOutvoted) {
            refusedSince_ = refusedSince_.value_or(realTime());
            return false;
        }
        winner_ = (room[stateKey_].as<int>(0) >> 3) & 1;
        end_ = std::min(end, now + rule.longest + lateness);
    }
    room_ = realtime().room();
    refusedSince_.reset();
    return std::exchange(state_, next) != state_;
}

void PublishedState::confirm(Table more) {
    if (isRefused()) publish(state_, std::max(secondsLeft(), 0.f), winner_, std::move(more));
}

float PublishedState::secondsLeft() const { return static_cast<float>(end_ - realtime().time()); }

}
