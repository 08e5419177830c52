#include "game/battle/PublishedState.h"

#include "engine/net/Realtime.h"

#include <algorithm>

namespace tess {

void PublishedState::publish(int state, float seconds, int winner, Table more) {
    end_ = realtime().time() + seconds;
    winner_ = winner;
    more.set(stateKey_, state | ((winner << 3) & 8));
    more.set(endKey_, static_cast<int>(end_));
    if (Ref<NetworkRoom> room = realtime().room()) room->set(more);    // read() sets state_ after this write
}

bool PublishedState::read(const Table& room) {
    constexpr double longest = 3600;    // seconds
    if (!room.contains(stateKey_)) return false;
    const int value = room[stateKey_].as<int>(0);
    if (!realtime().player().isMaster()) {
        winner_ = (value >> 3) & 1;
        end_ = std::min<double>(room[endKey_].as<int>(static_cast<int>(end_)), realtime().time() + longest);
    }
    return std::exchange(state_, value & 7) != state_;
}

float PublishedState::secondsLeft() const { return static_cast<float>(end_ - realtime().time()); }

}
