#include "game/referee/Flight.h"

#include "game/referee/delays.h"

#include <utility>

namespace tess {

// The owner's records come before this call, and between two of them the fastest shell flies ten metres.
bool Flight::burst(Vector3 place, double now) {
    constexpr float betweenRecords = 10;
    if (middle_ || way.empty() || way.distanceTo(place, now - delays::usualPause) > betweenRecords) return false;
    middle_ = place;
    return true;
}

std::shared_ptr<Flight> Flights::begin(Flight flight) {
    return all_.emplace_back(std::make_shared<Flight>(std::move(flight)));
}

// Hits arrive right after the burst, so a flight that has ended long ago can't cause any.
std::vector<std::shared_ptr<Flight>> Flights::of(int member, double now) {
    std::erase_if(
        all_, [now](const auto& each) { return each->way.empty() || each->way.last().time < now - delays::longestSilence; });
    std::vector<std::shared_ptr<Flight>> found;
    for (const auto& each : all_) {
        if (each->member == member) found.push_back(each);
    }
    return found;
}

}
