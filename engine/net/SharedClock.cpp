#include "engine/net/SharedClock.h"

#include <algorithm>
#include <stdexcept>

namespace tess {

void SharedClock::learn(double sentAt, double theirs, double receivedAt) {
    constexpr size_t mostSamples = 8;
    constexpr double latest = 1e9;    // what fits into milliseconds and can be reckoned with
    bool possible = sentAt >= 0 && sentAt <= receivedAt && theirs >= 0 && theirs < latest;
    if (!possible) throw std::invalid_argument("an impossible time");
    roundTrip_ = receivedAt - sentAt;
    samples_.push_back({roundTrip_, theirs + roundTrip_ / 2 - receivedAt});
    if (samples_.size() > mostSamples) samples_.erase(samples_.begin());
    // The fastest answer tells the time best.
    auto faster = [](const Sample& a, const Sample& b) { return a.roundTrip < b.roundTrip; };
    offset_ = std::min_element(samples_.begin(), samples_.end(), faster)->offset;
}

}
