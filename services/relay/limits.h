#pragma once

#include <algorithm>
#include <cstddef>

namespace tess::relay {

// What one client may ask of the relay. Play needs a fraction of it; whoever goes past is disconnected.
namespace limits {
inline constexpr double loginWithin = 10;    // seconds after the connection was opened
inline constexpr double bytesPerSecond = 128 * 1024, bytesAtOnce = 1024 * 1024;
inline constexpr double eventsPerSecond = 500, eventsAtOnce = 5000;

inline constexpr size_t name = 255;    // bytes of a name of a room, player, template or method
inline constexpr size_t credentials = 16;
inline constexpr size_t friends = 1000;
inline constexpr size_t roomProperties = 64 * 1024, playerProperties = 16 * 1024, lobbyProperties = 1024;    // bytes
inline constexpr size_t keptEvents = 2000, keptBytes = 512 * 1024;    // of one member, for those who join later
inline constexpr int placeKeptFor = 300'000;                          // milliseconds
inline constexpr size_t rooms = 2000;

// A link that takes its messages too slowly gets only the newest records of streams, and is given up in the end.
inline constexpr size_t slowLink = 32 * 1024, deadLink = 8 * 1024 * 1024;
}

// A budget that fills up with time.
class Allowance {
public:
    Allowance(double perSecond, double most) : perSecond_(perSecond), most_(most), left_(most) {}
    bool take(double amount, double now) {
        left_ = std::min(most_, left_ + (now - last_) * perSecond_) - amount;
        last_ = now;
        return left_ >= 0;
    }

private:
    double perSecond_, most_, left_;
    double last_ = 0;
};

}
